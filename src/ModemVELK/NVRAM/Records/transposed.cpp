#include "ModemVELK/NVRAM/unexported.h"

#include <cstdint>
#include <cstring>

#include "CommonUtility/handle_trace.h"
#include "CommonUtility/hex_dump.h"
#include "ModemVELK/NVRAM/Records/cellular.h"
#include "VelkHandle/handle_table.h"

namespace {

// In place. `to_caller` tells which of the two forms the array has now.
template <class Element, unsigned kRows, unsigned kColumns>
void Transpose(Element (&array)[kRows][kColumns], bool to_caller) {
  char before[sizeof array];
  std::memcpy(before, array, sizeof array);
  Invert2DArray(before, reinterpret_cast<char*>(array), sizeof array, sizeof(Element),
                to_caller ? kRows : kColumns, to_caller ? kColumns : kRows);
}

void Transpose(l1cal_agcPathLoss_T& loss, bool to_caller) {
  Transpose(loss.agcPathLoss, to_caller);
}
void Transpose(l1cal_rampTable_T& table, bool to_caller) {
  for (l1cal_ramp_T& ramp : table.ramp) Transpose(ramp.point, to_caller);
}

template <class Record>
VELK_RESULT Compose(const Codec<Record>& codec, const CodecCall& call, const Record* transposed,
                    char* buf, int buf_len) {
  if (transposed == nullptr) return VELK_FAILED;
  Record record = *transposed;
  Transpose(record, false);
  return codec.Compose(call, &record, buf, buf_len);
}

template <class Record>
VELK_RESULT Decompose(const Codec<Record>& codec, const CodecCall& call, Record* transposed,
                      const char* buf, int buf_len) {
  Record record;
  if (const VELK_RESULT result = codec.Decompose(call, &record, buf, buf_len)) return result;
  if (transposed == nullptr) return VELK_FAILED;
  Transpose(record, true);
  *transposed = record;
  return VELK_SUCCESS;
}

}  // namespace

int Invert2DArray(const char* buf_in, char* buf_out, unsigned length, unsigned element_size,
                  unsigned rows, unsigned columns) {
  if (!buf_in || !buf_out || !length || !element_size || !rows || !columns) return 1;
  if (length % element_size != 0) return 2;
  const unsigned count = length / element_size;
  if (count != std::uint64_t{rows} * columns) return 3;
  for (unsigned i = 0; i < count; ++i) {
    std::memcpy(buf_out + i * element_size, buf_in + (i % rows * columns + i / rows) * element_size,
                element_size);
  }
  if (const auto line = LibraryTrace().Info()) {
    const auto dump = [&](const char* name, const char* buf) {
      line.Print("Invert2DArray(): %s(%p)[%u]:\n%s", name, static_cast<const void*>(buf), length,
                 PortableHexDumpToString(buf, length).c_str());
    };
    dump("buf_in", buf_in);
    dump("buf_out", buf_out);
  }
  return 0;
}

VELK_RESULT VELK_NVRAM_Compose_agcPathLoss_for_VB_r(int handle, const l1cal_agcPathLoss_T* vb_loss,
                                                    char* buf, int buf_len) {
  return Compose(kAgcPathLoss, {handle, __func__}, vb_loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_agcPathLoss_for_VB(const l1cal_agcPathLoss_T* vb_loss, char* buf,
                                                  int buf_len) {
  return VELK_NVRAM_Compose_agcPathLoss_for_VB_r(g_DefaultHandle, vb_loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_agcPathLoss_for_VB_r(int handle, l1cal_agcPathLoss_T* vb_loss,
                                                      const char* buf, int buf_len) {
  return Decompose(kAgcPathLoss, {handle, __func__}, vb_loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_agcPathLoss_for_VB(l1cal_agcPathLoss_T* vb_loss, const char* buf,
                                                    int buf_len) {
  return VELK_NVRAM_Decompose_agcPathLoss_for_VB_r(g_DefaultHandle, vb_loss, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_rampTable_for_VB_r(int handle, const l1cal_rampTable_T* vb_ramp,
                                                  char* buf, int buf_len) {
  return Compose(kRampTable, {handle, __func__}, vb_ramp, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Compose_rampTable_for_VB(const l1cal_rampTable_T* vb_ramp, char* buf,
                                                int buf_len) {
  return VELK_NVRAM_Compose_rampTable_for_VB_r(g_DefaultHandle, vb_ramp, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_rampTable_for_VB_r(int handle, l1cal_rampTable_T* vb_ramp,
                                                    const char* buf, int buf_len) {
  return Decompose(kRampTable, {handle, __func__}, vb_ramp, buf, buf_len);
}

VELK_RESULT VELK_NVRAM_Decompose_rampTable_for_VB(l1cal_rampTable_T* vb_ramp, const char* buf,
                                                  int buf_len) {
  return VELK_NVRAM_Decompose_rampTable_for_VB_r(g_DefaultHandle, vb_ramp, buf, buf_len);
}
