// The player's letters: reports of battles against his town, parcels to unpack, and announcements.
#pragma once

#include <deque>
#include <map>
#include <optional>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/MailRecords.h"
#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_ROLEINFO;

class Mail {
public:
    static constexpr int MostGoods = 40;  // parcels that the server keeps

    static inline Signal<> cleared, countsChanged;
    static inline Signal<> reportsBegin;  // all of them come again
    static inline Signal<const MSG_RESP_EMAILINFO_TEMP&> reportCame;
    static inline Signal<int32_t> parcelTaken;  // it is still in its list
    static inline Signal<int32_t> parcelGone;
    static inline Signal<const std::vector<MailReward>&> unpacked;  // all parcels at once

    // In the order in which they came.
    const std::vector<MSG_RESP_EMAILINFO_TEMP>& battles() const { return m_battles; }
    const MSG_RESP_EMAILINFO_TEMP* battle(int32_t id) const;
    // Of a raid that happened so many seconds ago; null until the reports have come.
    const MSG_RESP_EMAILINFO_TEMP* reportOf(const std::string& attacker, int32_t age) const;
    void growOlder();  // reports and notices count from now again: ask before telling how old they are
    int newCount() const { return m_newCount; }
    bool hasNoReports() const { return m_noReports; }  // the server has said so
    // From the first page; the others follow by themselves. New reports stay new until he reads them.
    void RequestEmail(bool reads = true);

    using Goods = std::map<int32_t, MSG_RESP_GOODSEMAILINFO_TEMP>;
    const Goods& goods() const { return m_goods; }
    int goodsCount() const { return m_goodsCount; }  // at the server; the list may not have come yet
    // Whether another parcel would be kept. Says so when not: ask before buying what comes by mail.
    bool ChecktGoodsEmailCount() const;
    static void sayFull();  // and leads to the parcels, where room can be made

    bool hasNotice() const { return !m_notices.empty(); }
    std::optional<MSG_RESP_NOTICEEMAIL_TEMP> takeNotice();

    // Recent attacks, for the list that greets the player.
    const MSG_RESP_BATTLEEMAILNOTICE& attacks() const { return m_attacks; }
    void forgetAttacks() { m_attacks.count = 0; }

    void ClearEmail();
    void clear(bool newUser);
    void fill(const MSG_RESP_ROLEINFO& role);
    void Server_RespEmailInfo(const MSG_RESP_EMAILINFO& message);
    void Server_RespGoodsEmail(const MSG_RESP_EMAILGOODS& message);
    void Server_RespNewEmailNotice(const MSG_RESP_NEWEMAILNOTICE& message);
    void Server_RespBattleEmailNotice(const MSG_RESP_BATTLEEMAILNOTICE& message);
    void Server_RespNoticeEmail(const MSG_RESP_NOTICEEMAIL& message);
    void Server_RespGoodsEmailInfo(const MSG_RESP_GOODSEMAILINFO& message);
    void Server_RespAutoEmailGoods(const MSG_RESP_AUTO_EMAILGOODS& message);

private:
    void removeGoods(int32_t id);
    static void refreshBadge();

    std::vector<MSG_RESP_EMAILINFO_TEMP> m_battles;
    uint16_t m_page = 0;  // the next one to come
    bool m_noReports = false, m_reads = true;
    int32_t m_newCount = 0, m_goodsCount = 0;
    MSG_RESP_BATTLEEMAILNOTICE m_attacks{};
    double m_grown = 0;  // when they were as old as they say
    std::deque<MSG_RESP_NOTICEEMAIL_TEMP> m_notices;
    Goods m_goods;
};

extern PerAccount<Mail> playerMail;
