#include "ModemVELK/Backup/cross_branch.h"

#include "CommonUtility/ini_lines.h"
#include "ModemVELK/Backup/names.h"
#include "System/file.h"
#include "System/folder_tree.h"
#include "System/text.h"

namespace {

constexpr char kName[] = "CrossBranch.cfg";

struct CrossBranchRestoreEntry_T {
  std::string old_path;
  std::string new_path;
  std::uint32_t size;
  std::uint8_t kind;
};

// "old:new?size?a second number?kind?", in which the old path's drive has a colon of its own. Gives
// what is wrong, and an empty text when nothing is.
std::string ParseLine(std::string_view line, CrossBranchRestoreEntry_T* move) {
  const std::size_t colon = line.find(':', 2);
  if (colon == line.npos) return "cross branch config parsing failed!";
  const std::vector<std::string_view> fields = SplitAt(line.substr(colon + 1), '?');
  move->old_path = line.substr(0, colon);
  move->new_path = fields[0];
  for (const std::string& path : {move->old_path, move->new_path}) {
    if (!CheckFilePathCharacters(path)) return "File Path (" + path + ") has invalid characters";
  }
  if (fields.size() < 5) return "Un-recognized file format";
  for (const std::string_view number : {fields[1], fields[2], fields[3]}) {
    if (!sys::ParseDigits(number)) return "Invalid file size: " + std::string(number);
  }
  move->size = *sys::ParseDigits(fields[1]);
  move->kind = static_cast<std::uint8_t>(*sys::ParseDigits(fields[3]));
  return {};
}

VELK_RESULT ParseCrossBranchConfigFile(const HandleTrace& trace, const std::string& folder,
                                       std::vector<CrossBranchRestoreEntry_T>* moves) {
  const auto path = sys::FileInAnyCase(folder, kName);
  if (!path && !sys::FileExists(folder + kName)) {
    trace.Warning().Print(" %s: cat not find cross branch config file", __func__);
    return VELK_SUCCESS;
  }
  const auto text = path ? sys::ReadWholeFile(*path) : std::nullopt;
  if (!text) {
    trace.Error().Print(" Error! cross branch config file %s%s open failed!", folder.c_str(),
                        kName);
    return VELK_CROSS_BRANCH_OPEN_FAILED;
  }
  const std::string lines = InUtf8(*text);
  for (const std::string_view line : SplitLines(lines)) {
    if (const std::string complaint = ParseLine(line, &moves->emplace_back()); !complaint.empty()) {
      trace.Error().Print(" Error! %s", complaint.c_str());
      return VELK_CROSS_BRANCH_FORMAT_ERROR;
    }
  }
  return VELK_SUCCESS;
}

VELK_RESULT ReviseCrossBranchTargetPath(const HandleTrace& trace,
                                        const std::vector<CrossBranchRestoreEntry_T>& moves,
                                        std::vector<VELK_BACKUP_RESULT_ENTRY_T>* entries) {
  std::vector<VELK_BACKUP_RESULT_ENTRY_T> repeated;
  for (VELK_BACKUP_RESULT_ENTRY_T& entry : *entries) {
    const std::string old_path = entry.target_path;
    bool is_first = true;
    for (const CrossBranchRestoreEntry_T& move : moves) {
      if (move.old_path != old_path) continue;
      if (is_first && (entry.size != move.size || entry.kind != move.kind)) {
        trace.Error().Print(" %s check fail=> size: %u vs %u", old_path.c_str(), entry.size,
                            move.size);
        trace.Error().Print("             FileType: %d vs %d", entry.kind, move.kind);
        return VELK_CROSS_BRANCH_ATTRIBUTE_MISMATCH;
      }
      VELK_BACKUP_RESULT_ENTRY_T& moved = is_first ? entry : repeated.emplace_back(entry);
      moved.target_path = move.new_path;
      is_first = false;
      trace.Info().Print(" NEW target path: %s => %s", old_path.c_str(), move.new_path.c_str());
    }
  }
  entries->insert(entries->end(), repeated.begin(), repeated.end());
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT ApplyCrossBranchFile(const HandleTrace& trace, const std::string& folder,
                                 std::vector<VELK_BACKUP_RESULT_ENTRY_T>* entries) {
  std::vector<CrossBranchRestoreEntry_T> moves;
  const VELK_RESULT result = ParseCrossBranchConfigFile(trace, folder, &moves);
  return result == VELK_SUCCESS ? ReviseCrossBranchTargetPath(trace, moves, entries) : result;
}
