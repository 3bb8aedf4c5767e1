#include "ComEngine/Osal/time.h"

#include <cstdio>
#include <cstdlib>

#include "System/text.h"

std::string OsalFormatIsoTime(const sys::SystemTime& time, std::int32_t offset_seconds) {
  const std::int32_t minutes = std::abs(offset_seconds / 60);
  return sys::Format("%d-%02d-%02dT%02d:%02d:%02d.%03d%c%02d:%02d", time.year, time.month, time.day,
                     time.hour, time.minute, time.second, time.milliseconds,
                     offset_seconds < 0 ? '-' : '+', minutes / 60, minutes % 60);
}

std::int32_t OsalParseIsoTimeZone(std::string_view text) {
  char sign = '+';
  int hours = 0;
  int minutes = 0;
  std::sscanf(std::string(text).c_str(), "%*d-%*2d-%*2dT%*2d:%*2d:%*2d.%*3d%c%2d:%2d", &sign,
              &hours, &minutes);
  const std::int32_t offset = (hours * 60 + minutes) * 60;
  return sign == '-' ? -offset : offset;
}
