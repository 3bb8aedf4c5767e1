// The steps of which flows.cpp and upload.cpp make their procedures. Each gives the procedure's
// result for its failure, and has said why in the trace.
#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>

#include "ModemVELK/Backup/procedure.h"

// --- target_checks.cpp: what kind of phone it is

VELK_RESULT RequireNewLoad(Procedure& procedure);
VELK_RESULT RequireOldLoad(Procedure& procedure);
VELK_RESULT CheckNvramAttributes(Procedure& procedure);
VELK_RESULT ReadImei(Procedure& procedure);
VELK_RESULT CheckSamePhone(Procedure& procedure);

// --- settings_check.cpp

// These give the section that is wrong, if one is.
std::optional<SettingType> LoadSettings(Procedure& procedure,
                                        std::span<const SettingType> sections);
// Whether all that the settings name is there, and how large it is.
std::optional<SettingType> CheckINIFileSettingsVec(Procedure& procedure);

// --- nvram_files.cpp: which files are calibration data, on a target that tells

VELK_RESULT QueryNvramFolders(Procedure& procedure);
VELK_RESULT CollectTargetCalibrationFile(Procedure& procedure);
VELK_RESULT CollectAllTargetNvramFolderFilesForBackupRestore(Procedure& procedure);
VELK_RESULT CheckAllTargetNVRAMFolderHasAllFilesWeWant(Procedure& procedure);

// For both kinds of target. Appends a folder's files to the list.
VELK_RESULT ListNvramFolder(Procedure& procedure, const std::string& folder);
// Sets the flag of each file that has the prefix anywhere in its path, in any case. False when none
// has.
bool UpdateNVRAMBackupFlag(Procedure& procedure, const std::string& prefix,
                           const std::string& lid_name, bool flag);
// The sections MORE and DELETE. What on_missing(entry) gives for a prefix of the first that no file
// has ends it, unless that is VELK_SUCCESS.
VELK_RESULT ApplyPrefixSections(
    Procedure& procedure, const std::function<VELK_RESULT(const IniSettingEntry&)>& on_missing);

// --- basic_files.cpp: the same on one that doesn't

VELK_RESULT CollectEntireFileListOfNVRAMFolder(Procedure& procedure);
VELK_RESULT QueryTargetCapability(Procedure& procedure);
VELK_RESULT CheckININVRAMSecComplete(Procedure& procedure);

// --- copy_from_target.cpp

VELK_RESULT GetNumberOfNeedBackupFiles(Procedure& procedure);
// Copies all, and finishes the result file.
VELK_RESULT VELK_BackupCalibrationData_EX(Procedure& procedure);

// --- restore_plan.cpp

// Decides which copy goes into which of the target's files.
VELK_RESULT VerifyBackupNVRAMResultForRestorePhase(Procedure& procedure);

// --- copy_to_target.cpp

VELK_RESULT GetNumberOfNeedRestoreFiles(Procedure& procedure);
// Writes all, and finishes the result file.
VELK_RESULT VELK_RestoreCalibrationData_EX(Procedure& procedure);
