// The player's mail: reports of attacks on his town, parcels, and announcements.
#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Logic/Player/PerAccount.h"
#include "Classes/Net/NetCenter/MailRecords.h"
#include "Classes/Platform/base/Signal.h"

struct MSG_RESP_ROLEINFO;

class Mail {
public:
    static constexpr int MostParcels = 40;  // with this many parcels the mail box counts as full

    // `countsChanged`: `newCount` or `parcelCount` has changed.
    static inline Signal<> cleared, countsChanged;
    static inline Signal<> reportsBegin;  // the reports are requested again from the first page
    static inline Signal<const MSG_RESP_EMAILINFO_TEMP&> reportCame;
    static inline Signal<int32_t> parcelTaken;  // sent before it is removed from the list
    static inline Signal<int32_t> parcelGone;   // the player has taken this parcel, or it has expired
    static inline Signal<const std::vector<MailReward>&> unpacked;  // the contents of parcels taken together

    // --- Reports of attacks on the town
    // Returns the reports in the order of their arrival.
    const std::vector<MSG_RESP_EMAILINFO_TEMP>& reports() const { return m_reports; }
    const MSG_RESP_EMAILINFO_TEMP* report(int32_t id) const;  // null if no report has this id
    // The report of an attack that happened `age` seconds ago; null if it hasn't arrived.
    const MSG_RESP_EMAILINFO_TEMP* reportOf(const std::string& attacker, int32_t age) const;
    void growOlder();  // updates the ages of reports and attacks; call it before showing them
    int newCount() const { return m_newCount; }        // reports that the player hasn't seen
    bool hasNoReports() const { return m_noReports; }  // the server has answered that there are none
    // Requests all reports, page by page. `reads`: the player sees them, so that they no longer count as new.
    void RequestEmail(bool reads = true);

    // --- Parcels
    using Parcels = std::map<int32_t, MSG_RESP_GOODSEMAILINFO_TEMP>;  // by id
    const Parcels& parcels() const { return m_parcels; }
    int parcelCount() const { return m_parcelCount; }  // on the server; the list may arrive later
    // Whether there is room for another parcel. If not, tells the player so, and opens the mail box. Check it
    // before a purchase that arrives by mail.
    bool ChecktGoodsEmailCount() const;
    static void openFullMail();  // the mail box is full: tells the player, and opens it

    // --- Announcements
    bool hasNotice() const { return !m_notices.empty(); }
    std::optional<MSG_RESP_NOTICEEMAIL_TEMP> takeNotice();  // removes the oldest announcement, and returns it

    // --- Recent attacks, for the list in `BattleNoticeFrame`
    const MSG_RESP_BATTLEEMAILNOTICE& attacks() const { return m_attacks; }
    void forgetAttacks() { m_attacks.count = 0; }

    // --- Changes of the account, and messages from the servers
    void ClearEmail();                         // forgets reports and parcels
    void clear(bool newUser);                  // see PerAccount.h
    void fill(const MSG_RESP_ROLEINFO& role);  // sets `parcelCount` from the player's record
    void Server_RespEmailInfo(const MSG_RESP_EMAILINFO& message);
    void Server_RespGoodsEmail(const MSG_RESP_EMAILGOODS& message);
    void Server_RespNewEmailNotice(const MSG_RESP_NEWEMAILNOTICE& message);
    void Server_RespBattleEmailNotice(const MSG_RESP_BATTLEEMAILNOTICE& message);
    void Server_RespNoticeEmail(const MSG_RESP_NOTICEEMAIL& message);
    void Server_RespGoodsEmailInfo(const MSG_RESP_GOODSEMAILINFO& message);
    void Server_RespAutoEmailGoods(const MSG_RESP_AUTO_EMAILGOODS& message);

private:
    void removeParcel(int32_t id);
    // Removes a parcel that the player has taken, or that has expired, and tells him so.
    void clearAway(int32_t id, bool taken);
    static void refreshBadge();

    std::vector<MSG_RESP_EMAILINFO_TEMP> m_reports;
    uint16_t m_page = 0;  // the page of reports that was requested last
    bool m_noReports = false;
    bool m_reads = true;  // whether the last `RequestEmail` was for a list that the player sees
    int32_t m_newCount = 0, m_parcelCount = 0;
    MSG_RESP_BATTLEEMAILNOTICE m_attacks{};
    double m_grown = 0;  // the time to which the ages refer, in milliseconds
    std::deque<MSG_RESP_NOTICEEMAIL_TEMP> m_notices;
    Parcels m_parcels;
};

extern PerAccount<Mail> playerMail;
