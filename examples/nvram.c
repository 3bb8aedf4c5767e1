/* Changes a field and a bit field of a record in a modem's NVRAM, then edits it as a tree.
 *
 *   cc nvram.c $(pkg-config --cflags --libs velk) -o nvram
 *   ./nvram /dev/ttyACM0 DATABASE [tree]
 *
 * The names are those of the simulated phone's database, simulator/phone/nvram.xml. */
#include <stdio.h>
#include <stdlib.h>
#include <string.h>
#include <velk.h>

static const char lid[] = "NVRAM_EF_AUDIO_LID";

/* Whether it worked. If not, says why. */
static int succeeded(VELK_RESULT result, const char* what) {
  if (result != VELK_SUCCESS) fprintf(stderr, "%s: %s\n", what, VELK_GetErrorString(result));
  return result == VELK_SUCCESS;
}

/* The forms for 4 bytes serve every modem, whatever the width of its logical ids. */
static int read_record(char* record, int length) {
  const FT_NVRAM_READ_REQ request = {.LID = lid, .RID = 1};
  FT_NVRAM_4BYTES_LID_READ_CNF answer = {.len = length, .buf = record};
  return succeeded(VELK_NVRAM_4Bytes_LID_Read_Ex_r(0, 5000, &request, &answer), "Read") &&
         answer.len == (uint32_t)length;
}

static int write_record(const char* record, int length) {
  const FT_NVRAM_WRITE_REQ request = {.LID = lid, .RID = 1, .len = length, .buf = record};
  FT_NVRAM_4BYTES_LID_WRITE_CNF answer;
  return succeeded(VELK_NVRAM_4Bytes_LID_Write_Ex_r(0, 5000, &request, &answer), "Write");
}

static int change_fields(char* record, int length) {
  uint16_t volume = 700;
  int gain = 5;
  if (!read_record(record, length) ||
      !succeeded(VELK_NVRAM_SetRecFieldValue(lid, "volume", record, length, &volume, sizeof volume),
                 "Field") ||
      !succeeded(VELK_NVRAM_SetRecFieldBitValue(lid, "flags", "gain", record, length, gain),
                 "Bit field") ||
      !write_record(record, length)) {
    return 0;
  }
  memset(record, 0, length);
  if (!read_record(record, length) ||
      !succeeded(VELK_NVRAM_GetRecFieldValue(lid, "volume", record, length, &volume, sizeof volume),
                 "Field") ||
      !succeeded(VELK_NVRAM_GetRecFieldBitValue(lid, "flags", "gain", record, length, &gain),
                 "Bit field")) {
    return 0;
  }
  printf("  written and read back: volume %u, gain %d\n", volume, gain);
  return 1;
}

/* Shows a node and all below it, as an editor would, and sets each enum to its last choice. */
static int edit(const NvramTree* tree, NvramTreeNode* node, unsigned char* record, int depth) {
  int ok = 1;
  if (strcmp(NvramTree_GetType(tree, node), "enum") == 0) {
    const unsigned last = NvramTree_GetComboBoxStringCount(node) - 1;
    ok = NvramTree_SetValue(record, NULL, tree, node, NvramTree_GetComboBoxString(node, last));
  }
  printf("%*s%-*s %s\n", 2 * depth, "", 22 - 2 * depth, NvramTree_GetName(node),
         NvramTree_GetValue(tree, node, record));
  for (unsigned i = 0; ok && i < NvramTree_GetChildCount(node); ++i) {
    ok = edit(tree, NvramTree_GetChild(node, i), record, depth + 1);
  }
  return ok;
}

static int edit_as_tree(uintptr_t database, char* record, int length) {
  NvramTree* tree = NvramTree_New(database);
  NvramTreeLid* records = NvramTree_NewLID(tree, lid);
  NvramTreeNode* root = NvramTree_GetRecStruct(records, 0);
  const int ok = root != NULL && edit(tree, root, (unsigned char*)record, 1);
  NvramTree_DeleteLID(&records);
  NvramTree_Delete(&tree);
  return ok && write_record(record, length);
}

int main(int argc, char** argv) {
  VELK_ConnectModemRequest request = {.connection_kind = VELK_IO_CHANNEL_USB,
                                      .connectTimoutInMs = 30000};
  uintptr_t database;
  char* record = NULL;
  int length, ok;
  if (argc < 3) {
    fprintf(stderr, "usage: %s DEVICE DATABASE [tree]\n", argv[0]);
    return 2;
  }
  request.port.port_name = argv[1];
  if (!succeeded(VELK_Init(NULL), "Start")) return 1;
  ok = succeeded(VELK_ConnectModem_r(0, &request, NULL), "Connect") &&
       succeeded(VELK_NVRAM_Init(argv[2], &database), "Database") &&
       succeeded(VELK_NVRAM_GetRecLen(lid, &length), lid) && (record = malloc(length)) != NULL &&
       change_fields(record, length) && (argc == 3 || edit_as_tree(database, record, length));
  free(record);
  VELK_DisconnectInVelkMode();
  VELK_Deinit();
  return ok ? 0 : 1;
}
