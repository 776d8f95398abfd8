#include "Classes/Platform/base/LocalFile.h"

int g_nLoginTime = 0;
int g_nAppLastNoticeTime = 0;
std::map<int64_t, std::set<int>> g_mapUserCacheData;
std::function<void()> writeLocalFile;

void SaveLocalFile() {
    if (writeLocalFile) writeLocalFile();
}
