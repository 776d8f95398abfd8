#include "Classes/Platform/base/LocalFile.h"

int64_t g_nLoginTime = 0;
int64_t g_nAppLastNoticeTime = 0;
std::map<int64_t, std::set<int>> g_mapUserCacheData;
std::function<void()> writeLocalFile;

void SaveLocalFile() {
    if (writeLocalFile) writeLocalFile();
}
