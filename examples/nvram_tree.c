/* Shows a record of a modem's NVRAM as a tree, as an editor would that doesn't know its layout.
 *
 *   cc nvram_tree.c $(pkg-config --cflags --libs velk) -o nvram_tree
 *   ./nvram_tree /dev/ttyACM0 nvram_database NVRAM_EF_AUDIO_LID
 *
 * NvramTree_SetValue changes a node's bytes; nvram.c shows how a record is written back. */
#include <stdio.h>
#include <stdlib.h>
#include <velk.h>

enum { kTimeout = 5000 /* ms */ };

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

static void show(const NvramTree* tree, NvramTreeNode* node, const unsigned char* record,
                 int depth) {
  printf("%*s%-*s %s\n", 2 * depth, "", 24 - 2 * depth, NvramTree_GetName(node),
         NvramTree_GetValue(tree, node, record));
  for (unsigned i = 0; i < NvramTree_GetChildCount(node); ++i)
    show(tree, NvramTree_GetChild(node, i), record, depth + 1);
}

static int read_and_show(const NvramTree* tree, NvramTreeLid* records, const char* lid) {
  const FT_NVRAM_READ_REQ request = {.LID = lid, .RID = 1};
  NvramTreeNode* const root = NvramTree_GetRecStruct(records, 0);
  const uint32_t size = NvramTree_GetRecSize(records);
  char* const record = calloc(size + 1, 1);
  FT_NVRAM_4BYTES_LID_READ_CNF answer = {.len = size, .buf = record};
  const int ok = succeeded(root != NULL ? VELK_SUCCESS : VELK_INVALID_LID, lid) && record != NULL &&
                 succeeded(VELK_NVRAM_4Bytes_LID_Read_Ex_r(0, kTimeout, &request, &answer), lid);
  if (ok) show(tree, root, (const unsigned char*)record, 1);
  free(record);
  return ok;
}

int main(int argc, char** argv) {
  uintptr_t database = 0;
  int ok;
  if (argc != 4) {
    fprintf(stderr, "usage: %s PORT DATABASE RECORD\n", argv[0]);
    return 2;
  }
  const VELK_ConnectModemRequest modem = {.port.port_name = argv[1],
                                          .connection_kind = VELK_IO_CHANNEL_USB,
                                          .connectTimoutInMs = 30000};
  ok = succeeded(VELK_Init(NULL), "Start") &&
       succeeded(VELK_ConnectModem_r(0, &modem, NULL), argv[1]) &&
       succeeded(VELK_NVRAM_Init(argv[2], &database), argv[2]);
  NvramTree* tree = NvramTree_New(database);
  NvramTreeLid* records = NvramTree_NewLID(tree, argv[3]);
  ok = ok && read_and_show(tree, records, argv[3]);
  NvramTree_DeleteLID(&records);
  NvramTree_Delete(&tree);
  VELK_Deinit();
  return ok ? 0 : 1;
}
