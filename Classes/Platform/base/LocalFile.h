// user.tp: the account and settings that the device stores between runs.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>

// In seconds since 1970.
extern int64_t g_nLoginTime;          // the latest server time at which the file was written
extern int64_t g_nAppLastNoticeTime;  // when the player last opened the promotion of another app

extern std::map<int64_t, std::set<int>> g_mapUserCacheData;  // by user: ids of the heroes he has locked

// Writes the current settings. Does nothing if the player's id is unknown.
void SaveLocalFile();
// Reads the settings at the start. Returns false if the file is missing or can't be read. Implemented in
// Classes/Platform/UserFile.cpp, which lists all settings.
bool _openLocalFile();

// For `SaveLocalFile`: writes the file. UserFile.cpp sets it.
extern std::function<void()> writeLocalFile;
