// The player's letters: who has called with a pan on his head, and what the neighbours send.
#pragma once

#include "Classes/Data/Goods.h"
#include "Classes/Net/MailRecords.h"
#include "server/Account.h"

namespace sample {

struct Mail {
    explicit Mail(Account& owner);
    // The newest first. Their age is kept as the second in which it happened.
    std::vector<MSG_RESP_EMAILINFO_TEMP> reports;
    std::vector<MSG_RESP_GOODSEMAILINFO_TEMP> parcels;
    struct Fight {
        std::string units;  // whom both sides have lost
        std::string video;  // as it is downloaded
        auto fields() { return std::tie(units, video); }
    };
    std::map<uint32_t, Fight> fights;  // by their video's number
    std::vector<uint32_t> untold;      // fights from before there was a film, by the same numbers
    auto fields() { return std::tie(reports, parcels, fights, untold); }
};

// Prizes come by mail: a parcel for each kind of thing. Ask first whether there is room.
bool hasRoomForParcels(Account& me);
void sendParcels(Account& to, const std::string& comment, const std::vector<Goods>& contents);

// The number of his next film. It is his game's password, too, since nothing else tells who sends one: nobody can guess it.
uint32_t nextVideo(Account& me);
void keepVideo(World& world, uint32_t number, std::string film);  // which can be downloaded under it

// Somebody has called with a pan on his head. Without a film of its own the report gets a number for one.
void sendReport(Account& to, Account& from, MSG_RESP_EMAILINFO_TEMP report, Mail::Fight fight);
void tellNewReports(Account& me);  // how many there are

}  // namespace sample
