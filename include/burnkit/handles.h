// The objects that a download works with: layouts with their images, agent files, read-back lists
// and security files.
//
// Each Create sets *handle to a new object, or to null when it fails; Destroy ends it and sets
// *handle to null again. All other functions may be called from several threads: an object admits
// many readers or one that changes it. Indices count from 0, in the order of the file or of
// addition. Text buffers without a size hold at least 512 characters. An `enable` of 1 enables, any
// other disables; only a `check_if_updated` of 1 looks whether the file has changed since it was
// loaded (S_BKHND_FILE_IS_UPDATED). The IsReady functions fill `info` only when they fail.
#ifndef BURNKIT_HANDLES_H
#define BURNKIT_HANDLES_H

#include "burnkit/files.h"

// Layouts. DL_LoadScatter reads a layout file, in YAML or in the older text form, whose file name
// tells chip and storage. DL_Rom_Load puts an image into a partition and DL_AutoLoadRomImages all
// those that lie beside a layout file, and fails when one of them doesn't load; beside a text
// layout it goes by the beginnings of their names ("CustPT.ini" beside the program adds rules), and
// takes "system.img" before "system_old.img". DL_LoadSCIScatter reads a package, which holds a
// layout and all its images. A layout that doesn't load whole leaves the handle as it was. Beside a
// YAML layout, files marked "-sign" or "-verified" go first, and S_FILEPATH_NOT_SPECIFIED_YET means
// that there is no image at all; beside a text layout, that the folder can't be listed. A partition
// whose image isn't there keeps what it has: call DL_LoadScatter again before you load another
// folder's.
//
// An image of up to 32 MiB (in a package 2 MiB) is held in memory, with 0xFF added to an odd
// length; a larger one is read while it is sent. A boot loader must agree with its own headers,
// which takes an even length, and with its hash or signature. A sparse image must have all its
// chunks; it counts with its expanded length, and so reads back longer than ROM_INFO.filesize. An
// image that reaches into the next partition is refused here, one that is too large for the last by
// Burnkit_Download; neither is where a YAML layout says `boundary_check: false`.
VELK_API STATUS_E DL_Create(DL_HANDLE** handle);
VELK_API STATUS_E DL_Destroy(DL_HANDLE** handle);
VELK_API STATUS_E DL_LoadScatter(DL_HANDLE* handle, const char* filepath,
                                 const char* bbchip_name);  // for layouts that name no chip
VELK_API STATUS_E DL_LoadSCIScatter(DL_HANDLE* handle, const char* filepath);
VELK_API int DL_IsHaveLoadScatter(DL_HANDLE* handle);
VELK_API STATUS_E DL_IsComboSCI(DL_HANDLE* handle, uint8_t* is_combo);
// When something is not ready, `rom_info` tells which image. `bl_info` isn't used.
VELK_API STATUS_E DL_IsReady(DL_HANDLE* handle, ROM_INFO* rom_info, BL_INFO* bl_info,
                             uint32_t check_if_updated);
// Stops a load that another thread runs: see BOOT_STOP. The int must outlive the handle.
VELK_API STATUS_E DL_SetStopLoadFlag(DL_HANDLE* handle, int* stop);

VELK_API STATUS_E DL_GetCount(DL_HANDLE* handle, uint16_t* count);
// Of the image "ROM": 2 when it has security information; 4 and 8 for bits 0 and 1 of its own
// flags.
VELK_API STATUS_E DL_GetInfo(DL_HANDLE* handle, uint32_t* flags);
VELK_API STATUS_E DL_GetPlatformInfo(DL_HANDLE* handle, PlatformInfo* info);
VELK_API STATUS_E DL_GetScatterInfo(DL_HANDLE* handle, ScatterInfo* info);
VELK_API STATUS_E DL_GetScatterVersion(DL_HANDLE* handle, char* version);
// The blocks that a NAND layout keeps for bad ones. S_INVALID_BMTSIZE for none.
VELK_API STATUS_E DL_GetBMTBlockCount(DL_HANDLE* handle, uint32_t* count);
// These four are what the image "ROM" says: S_ROM_INFO_NOT_FOUND unless it names a known chip.
VELK_API STATUS_E DL_GetBBChipType(DL_HANDLE* handle, uint32_t* bbchip_type);
VELK_API STATUS_E DL_GetBBChipName(DL_HANDLE* handle, char* name, uint32_t size);
VELK_API STATUS_E DL_GetCustomName(DL_HANDLE* handle, char* name, uint32_t size);
VELK_API STATUS_E DL_GetProjectId(DL_HANDLE* handle, char* id, uint32_t size);
VELK_API STATUS_E DL_Get_ScatterFilePath(DL_HANDLE* handle, char* path);  // whole, as it was given
VELK_API STATUS_E DL_Get_PlatformName(DL_HANDLE* handle, char* name);
VELK_API STATUS_E DL_Get_ChipVersion(DL_HANDLE* handle, char* version);  // empty: layouts name none
VELK_API STATUS_E DL_Get_PreloaderFilePath(DL_HANDLE* handle, char* path);
// 0 for an unlocked secure read-only image; 1 to 4 for another; below 0 when it can't be read.
VELK_API int DL_CheckSecUnlockSecro(DL_HANDLE* handle, int index);

// Every packet is proved by its sum while it is sent. With bit 1 (value 2) of the checksum level
// the agent also sums each image as the flash holds it, once all are written, and the download
// fails when one differs: with S_CHKSUM_ERROR on eMMC and SD, with S_BK_NFB_DOWNLOAD_CODE_FAIL on
// NAND. NOR and serial flash have no such check. The other bits are only passed on to the agent.
// The level is 0 at first; DL_SetChecksumEnable makes it 3, or 0 again.
VELK_API STATUS_E DL_SetChecksumEnable(DL_HANDLE* handle, uint8_t enable);  // 0 or not
VELK_API STATUS_E DL_SetChecksumLevel(DL_HANDLE* handle, uint8_t level);
VELK_API STATUS_E DL_GetChecksumLevel(DL_HANDLE* handle, uint8_t* level);
// These two are kept, but nothing goes by them.
VELK_API STATUS_E DL_SetPacketLength(DL_HANDLE* handle, uint16_t length);  // 1 or more
VELK_API STATUS_E DL_ResourceProjectIdComparisonSetting(DL_HANDLE* handle, int compare);

VELK_API STATUS_E DL_Rom_GetInfo(DL_HANDLE* handle, uint16_t index, ROM_INFO* info);
// A package's partitions come by their addresses, the reserved ones last. The other functions take
// the `index` in a record, not its place here, and none for a super partition: enable it by name.
// `capacity` is DL_GetCount's count, or more.
VELK_API STATUS_E DL_Rom_GetInfoAll(DL_HANDLE* handle, ROM_INFO* infos, uint16_t capacity);
// Loading an image enables its partition, whichever function does it: what was disabled to keep its
// data has to be disabled again. Does nothing, and succeeds, where ROM_INFO.is_download is 0.
VELK_API STATUS_E DL_Rom_Load(DL_HANDLE* handle, uint16_t index, const char* filepath);
VELK_API STATUS_E DL_Rom_Unload(DL_HANDLE* handle, uint16_t index);
VELK_API STATUS_E DL_Rom_UnloadAll(DL_HANDLE* handle);
VELK_API STATUS_E DL_Rom_SetEnableAttr(DL_HANDLE* handle, uint16_t index, uint32_t enable);
VELK_API STATUS_E DL_Rom_SetEnableAttrByRomName(DL_HANDLE* handle, const char* name,
                                                uint32_t enable);
VELK_API STATUS_E DL_AutoLoadRomImages(DL_HANDLE* handle, const char* scatter_filepath);
// Loads the images that are called like their partitions, of the types whose bits rom_type_mask
// shares with ROM_INFO.rom_type. `reset` 1 forgets first what the image "ROM" said.
VELK_API STATUS_E DL_AutoLoadByScatRegionName(DL_HANDLE* handle, const char* folder,
                                              uint8_t rom_type_mask, int reset);

// Loads a layout with the images beside it, and gives their sums.
VELK_API STATUS_E DL_CalculateROMsMemBuf(DL_HANDLE* handle, const ROMS_MEM_BUF_ARG* arg,
                                         ROMS_MEM_BUF_RESULT* result);
// S_CHKSUM_ERROR when an enabled image doesn't have the sum that it should. S_INVALID_ARGUMENTS for
// the images of a package.
VELK_API STATUS_E DL_VerifyROMMemBuf(DL_HANDLE* handle, const RomChecksumArg* arg,
                                     uint32_t reserved);

// Which type (ROM_INFO.rom_type) a package's image of that name has, told before the package is
// loaded. Of several entries the first counts. The list goes to the log.
VELK_API STATUS_E DL_ImgTypeTblEntryAdd(DL_HANDLE* handle, const char* name, int rom_type);
VELK_API STATUS_E DL_ImgTypeTblEntryList(DL_HANDLE* handle);
VELK_API STATUS_E DL_ImgTypeTblEntryReset(DL_HANDLE* handle);

VELK_API STATUS_E DL_SetCallback(DL_HANDLE* handle, CALLBACK_REMOTE_GET_FILE_LEN get_file_len,
                                 void* get_file_len_arg, CALLBACK_REMOTE_READ_FILE read_file,
                                 void* read_file_arg,
                                 CALLBACK_REMOTE_READ_FILE_BY_PACKAGE read_file_by_package,
                                 void* read_file_by_package_arg,
                                 CALLBACK_REMOTE_GET_SIG_LEN get_sig_len, void* get_sig_len_arg,
                                 CALLBACK_REMOTE_READ_SIG read_sig, void* read_sig_arg,
                                 CALLBACK_FILE_INTEGRITY_CHECK integrity_check,
                                 void* integrity_check_arg,
                                 CALLBACK_CHECKSUM_PROGRESS checksum_progress);

// Layouts for several chips, from which a download takes the one that fits its target. A list
// refers to layouts that stay the caller's: take them out before you destroy them.
VELK_API STATUS_E DL_CreateList(DL_HANDLE_LIST** list);
VELK_API STATUS_E DL_DestroyList(DL_HANDLE_LIST** list);
// S_DLIST_SAME_BBCHIP_SW_VER when the list has a layout for the same chip.
VELK_API STATUS_E DL_AddHandleToList(DL_HANDLE_LIST* list, DL_HANDLE* handle);
VELK_API STATUS_E DL_DeleteHandleFromList(DL_HANDLE_LIST* list, DL_HANDLE* handle);
// S_DONE when it isn't there.
VELK_API STATUS_E DL_CheckHandleInList(DL_HANDLE_LIST* list, DL_HANDLE* handle);
VELK_API STATUS_E DL_CheckHandleSameSWVersionInList(DL_HANDLE_LIST* list, DL_HANDLE* handle);
VELK_API STATUS_E DL_GetHandleNumber(DL_HANDLE_LIST* list, uint32_t* count);
VELK_API STATUS_E DL_GetHandleFromList(DL_HANDLE_LIST* list, DL_HANDLE** handle);  // the first

// The connection that the layout was last used with; null when that has ended.
VELK_API STATUS_E DL_GetFTHandle(DL_HANDLE* handle, BURNKIT_API_HANDLE** ft_handle);
VELK_API STATUS_E DL_ClearFTHandle(DL_HANDLE* handle);

// A boot loader and its extension that are kept beside a layout, to ask about them: no download
// writes them. A load that fails leaves the file that was there.
VELK_API STATUS_E DL_BL_IsReady(DL_HANDLE* handle, BL_INFO* info, uint32_t check_if_updated);
VELK_API STATUS_E DL_BL_Load(DL_HANDLE* handle, const char* filepath);
VELK_API STATUS_E DL_BL_EXT_Load(DL_HANDLE* handle, const char* filepath);
VELK_API STATUS_E DL_BL_GetInfo(DL_HANDLE* handle, BL_INFO* info);
VELK_API STATUS_E DL_BL_SetEnableAttr(DL_HANDLE* handle, uint32_t enable);

// Agent files. A load that is refused leaves the agent that was there. `validation` 0 takes any
// other file whole, as an agent for the default start address, but still answers S_INVALID_DA_FILE
// (S_BUF_SIZE_TOO_SMALL when it is shorter than a header). `skip_header` is not 0 for files with
// 128 bytes before the agents.
VELK_API STATUS_E DA_Create(DA_HANDLE** handle);
VELK_API STATUS_E DA_Destroy(DA_HANDLE** handle);
VELK_API STATUS_E DA_Load(DA_HANDLE* handle, const char* filepath, int validation, int skip_header);
// The buffer must stay as it is until the handle is unloaded.
VELK_API STATUS_E DA_LoadBuf(DA_HANDLE* handle, const uint8_t* buffer, uint32_t length,
                             int validation, int skip_header);
VELK_API STATUS_E DA_Unload(DA_HANDLE* handle);
VELK_API STATUS_E DA_IsReady(DA_HANDLE* handle, DA_INFO* info, uint32_t check_if_updated);
VELK_API STATUS_E DA_GetInfo(DA_HANDLE* handle, DA_INFO* info);
VELK_API STATUS_E DA_SetDefaultStartAddr(DA_HANDLE* handle, uint32_t address);  // for later loads
// The agent for a chip. S_DA_HANDLE_IS_NOT_READY when the file has none for it.
VELK_API STATUS_E DA_Parsing(DA_HANDLE* handle, DA_LOAD_REGIONS* regions, const DA_CHIP_ID* chip);
VELK_API STATUS_E DA_SetCallback(DA_HANDLE* handle, CALLBACK_REMOTE_GET_FILE_LEN get_file_len,
                                 void* get_file_len_arg, CALLBACK_REMOTE_READ_FILE read_file,
                                 void* read_file_arg,
                                 CALLBACK_REMOTE_READ_FILE_BY_PACKAGE read_file_by_package,
                                 void* read_file_by_package_arg,
                                 CALLBACK_REMOTE_GET_SIG_LEN get_sig_len, void* get_sig_len_arg,
                                 CALLBACK_REMOTE_READ_SIG read_sig, void* read_sig_arg,
                                 CALLBACK_FILE_INTEGRITY_CHECK integrity_check,
                                 void* integrity_check_arg);

// Read-back lists: which stretches of the storage go into which files (which are overwritten) or
// buffers. Addresses and lengths are bytes. A new entry is enabled, and has no part: one for eMMC
// needs an EMMC_PART_... Only NAND goes by the read flag (NUTL_READ_...) and the address type
// (NUTL_ADDR_..., NUTL_ADDR_LOGICAL at first). At first its pages come with their spare bytes,
// which most images don't have; NUTL_READ_PAGE_ONLY leaves them out.
VELK_API STATUS_E RB_Create(RB_HANDLE** handle);
VELK_API STATUS_E RB_Destroy(RB_HANDLE** handle);
VELK_API STATUS_E RB_Append(RB_HANDLE* handle, const char* filepath, uint64_t address,
                            uint64_t length);
VELK_API STATUS_E RB_Append_ReadToBuf(RB_HANDLE* handle, uint64_t address, uint64_t length,
                                      uint8_t* buffer, uint64_t buffer_length);
VELK_API STATUS_E RB_Delete(RB_HANDLE* handle, uint16_t index);
VELK_API STATUS_E RB_ClearAll(RB_HANDLE* handle);
VELK_API STATUS_E RB_GetCount(RB_HANDLE* handle, uint16_t* count);
VELK_API STATUS_E RB_IsReady(RB_HANDLE* handle, RB_INFO* info);
VELK_API STATUS_E RB_GetInfo(RB_HANDLE* handle, uint16_t index, RB_INFO* info);
VELK_API STATUS_E RB_GetInfoAll(RB_HANDLE* handle, RB_INFO* infos, uint16_t capacity);
// 1 byte to 10 MiB, rounded up to a multiple of 256; 1 MiB at first.
VELK_API STATUS_E RB_SetPacketLength(RB_HANDLE* handle, uint32_t length);
// Bytes. A read-back puts in what the target's report says.
VELK_API STATUS_E RB_SetNANDInfo(RB_HANDLE* handle, uint32_t page_size, uint32_t spare_size);
VELK_API STATUS_E RB_SetFilepath(RB_HANDLE* handle, uint16_t index, const char* filepath);
VELK_API STATUS_E RB_SetReadbackAddr(RB_HANDLE* handle, uint16_t index, uint64_t address);
VELK_API STATUS_E RB_SetReadbackLength(RB_HANDLE* handle, uint16_t index, uint64_t length);
VELK_API STATUS_E RB_SetReadbackPartition(RB_HANDLE* handle, uint16_t index, uint32_t part);
VELK_API STATUS_E RB_SetReadbackFlag(RB_HANDLE* handle, uint16_t index, uint32_t read_flag);
VELK_API STATUS_E RB_SetAddrTypeFlag(RB_HANDLE* handle, uint16_t index, uint32_t addr_type);
VELK_API STATUS_E RB_GetAddrTypeFlag(RB_HANDLE* handle, uint32_t* addr_type);  // of the first entry
VELK_API STATUS_E RB_SetEnableAttr(RB_HANDLE* handle, uint16_t index, uint32_t enable);

// Security files: the key of encrypted images, authentication, and the certificate that the boot
// ROM judges. Buffers must stay as they are until the handle is unloaded.
//
// A key file has lines like these two. With FORCE_DEC an image that isn't enciphered is refused.
//
//   FORCE_DEC = TRUE
//   CUSTOM_AES_256 = <32 characters>      or CUSTOM_AES_128 = <32 hexadecimal digits>
VELK_API STATUS_E IMGDEC_Create(IMGDEC_HANDLE** handle);
VELK_API STATUS_E IMGDEC_Destroy(IMGDEC_HANDLE** handle);
VELK_API STATUS_E IMGDEC_Load(IMGDEC_HANDLE* handle, const char* filepath);
VELK_API STATUS_E IMGDEC_Unload(IMGDEC_HANDLE* handle);
VELK_API STATUS_E IMGDEC_IsReady(IMGDEC_HANDLE* handle, IMGDEC_INFO* info,
                                 uint32_t check_if_updated);
VELK_API STATUS_E IMGDEC_GetInfo(IMGDEC_HANDLE* handle, IMGDEC_INFO* info);

VELK_API STATUS_E AUTH_Create(AUTH_HANDLE** handle);
VELK_API STATUS_E AUTH_Destroy(AUTH_HANDLE** handle);
VELK_API STATUS_E AUTH_Load(AUTH_HANDLE* handle, const char* filepath);
VELK_API STATUS_E AUTH_LoadBuf(AUTH_HANDLE* handle, const uint8_t* buffer, uint32_t length);
VELK_API STATUS_E AUTH_Unload(AUTH_HANDLE* handle);
VELK_API STATUS_E AUTH_IsReady(AUTH_HANDLE* handle, AUTH_INFO* info, uint32_t check_if_updated);
VELK_API STATUS_E AUTH_GetInfo(AUTH_HANDLE* handle, AUTH_INFO* info);
VELK_API STATUS_E AUTH_SetCallback(AUTH_HANDLE* handle, CALLBACK_REMOTE_GET_FILE_LEN get_file_len,
                                   void* get_file_len_arg, CALLBACK_REMOTE_READ_FILE read_file,
                                   void* read_file_arg,
                                   CALLBACK_REMOTE_READ_FILE_BY_PACKAGE read_file_by_package,
                                   void* read_file_by_package_arg,
                                   CALLBACK_REMOTE_GET_SIG_LEN get_sig_len, void* get_sig_len_arg,
                                   CALLBACK_REMOTE_READ_SIG read_sig, void* read_sig_arg,
                                   CALLBACK_FILE_INTEGRITY_CHECK integrity_check,
                                   void* integrity_check_arg);

VELK_API STATUS_E SCERT_Create(SCERT_HANDLE** handle);
VELK_API STATUS_E SCERT_Destroy(SCERT_HANDLE** handle);
VELK_API STATUS_E SCERT_Load(SCERT_HANDLE* handle, const char* filepath);
VELK_API STATUS_E SCERT_LoadBuf(SCERT_HANDLE* handle, const uint8_t* buffer, uint32_t length);
VELK_API STATUS_E SCERT_Unload(SCERT_HANDLE* handle);
VELK_API STATUS_E SCERT_IsReady(SCERT_HANDLE* handle, SCERT_INFO* info, uint32_t check_if_updated);
VELK_API STATUS_E SCERT_GetInfo(SCERT_HANDLE* handle, SCERT_INFO* info);
VELK_API STATUS_E SCERT_SetCallback(SCERT_HANDLE* handle, CALLBACK_REMOTE_GET_FILE_LEN get_file_len,
                                    void* get_file_len_arg, CALLBACK_REMOTE_READ_FILE read_file,
                                    void* read_file_arg,
                                    CALLBACK_REMOTE_READ_FILE_BY_PACKAGE read_file_by_package,
                                    void* read_file_by_package_arg,
                                    CALLBACK_REMOTE_GET_SIG_LEN get_sig_len, void* get_sig_len_arg,
                                    CALLBACK_REMOTE_READ_SIG read_sig, void* read_sig_arg,
                                    CALLBACK_FILE_INTEGRITY_CHECK integrity_check,
                                    void* integrity_check_arg);

// Gives back what was set, for each handle that isn't null.
VELK_API STATUS_E DL_GetRemoteGetFileLen_Callback(
    DL_HANDLE* dl, CALLBACK_REMOTE_GET_FILE_LEN* dl_callback, DA_HANDLE* da,
    CALLBACK_REMOTE_GET_FILE_LEN* da_callback, AUTH_HANDLE* auth,
    CALLBACK_REMOTE_GET_FILE_LEN* auth_callback, SCERT_HANDLE* scert,
    CALLBACK_REMOTE_GET_FILE_LEN* scert_callback, IMGDEC_HANDLE* imgdec,
    CALLBACK_REMOTE_GET_FILE_LEN* imgdec_callback);
VELK_API STATUS_E
DL_GetRemoteReadFile_Callback(DL_HANDLE* dl, CALLBACK_REMOTE_READ_FILE* dl_callback, DA_HANDLE* da,
                              CALLBACK_REMOTE_READ_FILE* da_callback, AUTH_HANDLE* auth,
                              CALLBACK_REMOTE_READ_FILE* auth_callback, SCERT_HANDLE* scert,
                              CALLBACK_REMOTE_READ_FILE* scert_callback, IMGDEC_HANDLE* imgdec,
                              CALLBACK_REMOTE_READ_FILE* imgdec_callback);
VELK_API STATUS_E DL_GetChecksumVerify_Callback(DL_HANDLE* handle,
                                                CALLBACK_CHECKSUM_PROGRESS* callback);

#endif
