// Switches of a trace logger; 1 for no logger, else 0.
#pragma once

#include "CommonUtility/trace.h"

inline int PortableTraceOn(TLogger::ILogger* logger) {
  if (!logger) return 1;
  logger->SetEnabled(true);
  return 0;
}
inline int PortableTraceOff(TLogger::ILogger* logger) {
  if (!logger) return 1;
  logger->SetEnabled(false);
  return 0;
}
inline bool PortableTraceHasFile(TLogger::ILogger* logger) {
  return logger && *logger->GetConfiguration()->GetFilePath() != '\0';
}
inline bool PortableTraceHasFileW(TLogger::ILogger* logger) {
  return logger && *logger->GetConfiguration()->GetFilePathW() != L'\0';
}
inline int PortableSetTraceFile(TLogger::ILogger* logger, const char* path) {
  if (!logger) return 1;
  const auto configuration = logger->GetConfiguration();
  configuration->SetFilePath(path);
  logger->ApplyConfiguration(*configuration);
  return 0;
}
