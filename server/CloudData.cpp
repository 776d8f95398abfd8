// Stores each player's layouts of his town, so that he finds them on his next device.
#include <ctime>

#include "Classes/Net/CloudBackups.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "engine/base/Time.h"
#include "server/Feature.h"
#include "server/Pages.h"

namespace sample {

namespace {

struct CloudBackup {
    std::string file;               // the backup's contents; "": the player has no backup
    int32_t date = 0, seconds = 0;  // when the backup was made: yyyymmdd, and the seconds since midnight
    auto fields() { return std::tie(file, date, seconds); }
};

// Finds the backup with this file name. Simulated players have none.
CloudBackup* backupOf(World& world, const std::string& file) {
    for (Account* player : world.players())
        if (file == backupNameOf(player->userId) + ".gz") return &player->get<CloudBackup>();
    return nullptr;
}

// The client sends the file as "video", and its name as "filename".
std::string push(World& world, Query& query) {
    // Much more than three layouts need. Larger files would slow the servers down, which compare all data
    // with the saved one after each request.
    constexpr size_t largest = 100'000;
    CloudBackup* backup = backupOf(world, query["filename"]);
    if (!backup || query["video"].size() > largest) return R"({"errcode":1})";
    backup->file = query["video"];
    return R"({"errcode":0})";
}

// The client requests the file by its name, as "video".
std::string pull(World& world, Query& query) {
    const CloudBackup* backup = backupOf(world, query["video"]);
    return backup ? backup->file : "";
}

void sendBackupTime(Account& me, const MSG_REQUEST_VALUE& m) {
    auto& backup = me.get<CloudBackup>();
    if (m.value == BackupWasMade && !backup.file.empty()) {
        const std::time_t now = engine::Time::calendar();
        std::tm day{};  // counts years from 1900, and months from 0
        localtime_r(&now, &day);
        backup.date = (day.tm_year + 1900) * 10'000 + (day.tm_mon + 1) * 100 + day.tm_mday;
        backup.seconds = day.tm_hour * 3'600 + day.tm_min * 60 + day.tm_sec;
    }
    me.send(MSG_RESP_BUILDINGBACKTIME{.date = backup.date, .time = backup.seconds});
}

}  // namespace

void InstallCloudBackups() {
    onPage("/cloud/push", push);
    onPage("/cloud/pull", pull);
    on(1056, sendBackupTime);
}

}  // namespace sample
