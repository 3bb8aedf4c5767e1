// What the library knows and doesn't export.
#pragma once

class VELK_HANDLE;

// Whether the handle's database has a member, for messages that differ between phones.
bool AP_CheckIfStructMemberExist(VELK_HANDLE& handle, const char* struct_name, const char* path);
