// The player's mail: reports of raids on his town, and parcels.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/NetCenter/MailRecords.h"
#include "server/Account.h"

namespace sample {

struct Mail {
    explicit Mail(Account& owner);
    // The newest first. Here their `age` is the time of the raid, in seconds since 1970.
    std::vector<MSG_RESP_EMAILINFO_TEMP> reports;
    std::vector<MSG_RESP_GOODSEMAILINFO_TEMP> parcels;
    struct Fight {
        std::string units;  // losses of both sides
        std::string video;  // as it is downloaded
        auto fields() { return std::tie(units, video); }
    };
    std::map<uint32_t, Fight> fights;  // by the id of their video
    std::vector<uint32_t> toSimulate;  // raids that are still to be simulated, by the same ids
    auto fields() { return std::tie(reports, parcels, fights, toSimulate); }
};

// --- Parcels.cpp
bool hasRoomForParcels(Account& me);
// Sends goods by mail, in a parcel for each kind, even if there is no room. If they can wait, check
// `hasRoomForParcels` before. What parcels can't contain is given to the player at once.
void sendParcels(Account& to, const std::string& comment, const std::vector<Goods>& contents);
// The parcels with which the more advanced accounts begin.
std::vector<MSG_RESP_GOODSEMAILINFO_TEMP> firstParcels();

// --- Videos.cpp
// Returns the id of the player's next video. It is random, since it is also the password for the upload: a game sends
// nothing else to identify itself.
uint32_t nextVideo(Account& me);
// Stores a video for download, if its `id` from `nextVideo` is still in use.
void keepVideo(World& world, uint32_t id, std::string video);

// --- Mail.cpp
// Adds a report to the mail of the player `to`, whose town `from` has raided. If the report has no video's
// id, it gets one.
void sendReport(Account& to, Account& from, MSG_RESP_EMAILINFO_TEMP report, Mail::Fight fight);
void tellNewReports(Account& me);  // sends the number of new reports

}  // namespace sample
