// The player's letters: who has called with a pan on his head, and what the neighbours send.
#pragma once

#include "Classes/Net/MailRecords.h"
#include "server/Account.h"

namespace sample {

struct Mail {
    explicit Mail(Account& owner);
    std::vector<MSG_RESP_EMAILINFO_TEMP> reports;
    std::vector<MSG_RESP_GOODSEMAILINFO_TEMP> parcels;
    auto fields() { return std::tie(reports, parcels); }
};

}  // namespace sample
