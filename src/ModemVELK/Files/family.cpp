#include "ModemVELK/Files/fat_lock.h"
#include "messages/modem/codes/files.h"
#include "messages/modem/codes/message_ids.h"

namespace {

using modem_id::FT_FAT_OPERATION;

constexpr ConfirmRoute kRoutes[] = {{FT_FAT_OPERATION, "FAT_Cnf", "fat_op"}};

constexpr SupportRow kSupport[] = {
    {"VELK_FAT_Delete", FT_FAT_OPERATION, FT_FAT_OP_DELETE},
    {"VELK_FAT_DeleteEx", FT_FAT_OPERATION, FT_FAT_OP_DELETE},
    {"VELK_FAT_RemoveDir", FT_FAT_OPERATION, FT_FAT_OP_RMDIR},
    {"VELK_FAT_RemoveDirEx", FT_FAT_OPERATION, FT_FAT_OP_RMDIR},
    {"VELK_FAT_GetDriveType", FT_FAT_OPERATION, FT_FAT_OP_GET_DRIVE_TYPE},
    {"VELK_FAT_Move", FT_FAT_OPERATION, FT_FAT_OP_MOVE},
};

}  // namespace

extern const Family kFat{.name = "files",
                         .modem = kRoutes,
                         .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
                           return std::make_unique<FatOwner>();
                         },
                         .support = kSupport};
