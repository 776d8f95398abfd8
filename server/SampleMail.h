// Tilda's letters as the game server keeps them: who has called with a pan on his head, and what the
// neighbours send.
#pragma once

#include <string>
#include <vector>

#include "Classes/Net/MailRecords.h"

class SampleAccount;

class SampleMail {
public:
    SampleMail();

    std::vector<MSG_RESP_EMAILINFO_TEMP> reports;
    std::vector<MSG_RESP_GOODSEMAILINFO_TEMP> parcels;

    std::string news() const;  // how many reports are new
    // The answers to a request about letters; none to others. What is taken goes to the account.
    std::vector<std::string> answer(uint16_t request, const std::string& bytes, SampleAccount& account);

private:
    std::string page(size_t number);
    std::vector<std::string> listParcels() const;
    std::vector<std::string> takeOne(int32_t id, SampleAccount& account);
    std::vector<std::string> takeAll(SampleAccount& account);
};
