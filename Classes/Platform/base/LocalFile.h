// user.tp: what is kept on the device between runs.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <set>
#include <string>

extern int64_t g_nLoginTime;                                 // the latest server time seen
extern int64_t g_nAppLastNoticeTime;                         // when the promotion was shown last
extern std::map<int64_t, std::set<int>> g_mapUserCacheData;  // the heroes that each user has locked

// Writes the current choices. Nothing without a signed-in user.
void SaveLocalFile();
// At the start: brings the choices back. False without a file, or with one that can't be read.
bool _openLocalFile();

// Set by the room that knows all that is kept.
extern std::function<void()> writeLocalFile;
