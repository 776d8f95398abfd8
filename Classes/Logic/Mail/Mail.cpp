#include "Classes/Logic/Mail/Mail.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Net/NetCenter/MailMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/Time.h"

PerAccount<Mail> playerMail{PlayerHub::Clear::Mail};

namespace {

enum : uint32_t { TextOver = 34241, TextNotNow = 34840, TextNothingTaken = 34917 };

// Marks the limited offer of heroes if the player now has enough Calling Cards.
void checkLimitedRecruit(uint16_t item) {
    if (item == CallingCard)
        playerRecruits->CheckLimitedRecruit(CItemMgr::Instance()->GetItemNumByID(CallingCard));
}

}  // namespace

void Mail::refreshBadge() {
    City::recount(TipMail);
    countsChanged();
}

void Mail::ClearEmail() {
    m_reports.clear();
    m_page = 0;
    m_noReports = false;
    m_parcelCount = 0;
    m_parcels.clear();
    cleared();
}

// After a lost connection, the notices and the number of new reports are kept. They are cleared for another
// account.
void Mail::clear(bool newUser) {
    ClearEmail();
    if (!newUser) return;
    m_newCount = 0;
    m_attacks = {};
    m_notices.clear();
}

void Mail::fill(const MSG_RESP_ROLEINFO& role) {
    m_parcelCount = role.goodsMails;
    // In the partner's edition, the mail box also shows races that friends have offered.
    racingFriends->accepted = role.socialMails;
    racingFriends->refusesGifts = role.refuseGift != 0;
    refreshBadge();
}

// --- Reports of battles

const MSG_RESP_EMAILINFO_TEMP* Mail::report(int32_t id) const {
    const auto mail = std::ranges::find(m_reports, id, &MSG_RESP_EMAILINFO_TEMP::id);
    return mail == m_reports.end() ? nullptr : &*mail;
}

// The times of a notice and of its report may differ by some seconds.
const MSG_RESP_EMAILINFO_TEMP* Mail::reportOf(const std::string& attacker, int32_t age) const {
    constexpr int64_t mostSecondsApart = 60;
    const auto mail = std::ranges::find_if(m_reports, [&](const MSG_RESP_EMAILINFO_TEMP& report) {
        return text(report.name) == attacker && std::abs(report.age - age) < mostSecondsApart;
    });
    return mail == m_reports.end() ? nullptr : &*mail;
}

void Mail::growOlder() {
    const auto seconds = int64_t((engine::Time::now() - m_grown) / 1'000);
    m_grown += double(seconds) * 1'000;
    for (MSG_RESP_EMAILINFO_TEMP& report : m_reports) report.age += seconds;
    for (auto& attack : m_attacks.attacks) attack.age += int32_t(seconds);
}

void Mail::RequestEmail(bool reads) {
    m_reads = reads;
    m_reports.clear();
    m_page = 0;
    reportsBegin();
    RequestEmailInfo(m_page);
}

void Mail::Server_RespEmailInfo(const MSG_RESP_EMAILINFO& m) {
    if (m.page != m_page) return;
    growOlder();
    const auto mails = Message::entries(m.mails, m.count);
    m_noReports = mails.empty() && m_reports.empty();
    // An empty page is the last one, whatever `total` says.
    if (!mails.empty() && m_reports.size() + mails.size() < m.total) RequestEmailInfo(++m_page);
    // The server marks a report as new only in the first answer, even if the player hasn't seen it.
    if (m_reads && !m.page) m_newCount = 0;
    for (const MSG_RESP_EMAILINFO_TEMP& mail : mails) {
        // The page may arrive twice, if the mail was opened twice before the first answer.
        if (report(mail.id)) continue;
        m_reports.push_back(mail);
        reportCame(mail);
        // A notice that arrived after the first page may have counted this report.
        if (m_reads && !mail.seen) --m_newCount;
    }
    m_newCount = std::max(m_newCount, 0);
    refreshBadge();
}

void Mail::Server_RespNewEmailNotice(const MSG_RESP_NEWEMAILNOTICE& message) {
    m_newCount = int32_t(std::min<uint32_t>(message.count, INT32_MAX));
    refreshBadge();
}

void Mail::Server_RespBattleEmailNotice(const MSG_RESP_BATTLEEMAILNOTICE& message) {
    growOlder();
    m_attacks = message;
}

// --- Parcels

bool Mail::ChecktGoodsEmailCount() const {
    if (m_parcelCount < MostParcels) return true;
    openFullMail();
    return false;
}

void Mail::openFullMail() {
    playerNotices->tell([] {
        say(Texts::LettersFull);
        Screens::show("EmailFrame");
    });
}

void Mail::Server_RespGoodsEmailInfo(const MSG_RESP_GOODSEMAILINFO& m) {
    for (const MSG_RESP_GOODSEMAILINFO_TEMP& mail : Message::entries(m.mails, m.count))
        m_parcels.emplace(mail.id, mail);
    m_parcelCount = m.total;
    refreshBadge();
}

void Mail::removeParcel(int32_t id) {
    if (!m_parcels.erase(id)) return;
    m_parcelCount = int32_t(m_parcels.size());
    parcelGone(id);
}

void Mail::Server_RespGoodsEmail(const MSG_RESP_EMAILGOODS& m) {
    using Answer = MSG_RESP_EMAILGOODS;
    switch (Answer::Result(m.result)) {
        case Answer::NoHeroPlace: return say(Texts::NoHeroPlace);
        case Answer::NotNow: return say(TextNotNow);
        case Answer::BagFull: return say(Texts::BagFull);
        case Answer::Taken:
        case Answer::Gone: return clearAway(m.id, m.result == Answer::Taken);
    }
}

void Mail::clearAway(int32_t id, bool taken) {
    const auto mail = m_parcels.find(id);
    if (mail == m_parcels.end()) return;  // this was already handled
    const bool isItem = mail->second.kind == MSG_RESP_GOODSEMAILINFO_TEMP::Item;
    const uint16_t item = isItem ? mail->second.goodsId() : uint16_t(0);
    if (taken) parcelTaken(id);
    removeParcel(id);
    refreshBadge();
    say(taken ? Texts::NowYours : TextOver);
    if (taken) checkLimitedRecruit(item);
}

void Mail::Server_RespAutoEmailGoods(const MSG_RESP_AUTO_EMAILGOODS& m) {
    if (m.result != m.Taken) return say(TextNothingTaken);
    for (int32_t id : Message::entries(m.taken, m.takenCount)) removeParcel(id);
    refreshBadge();
    const auto rewards = Message::entries(m.rewards, m.rewardCount);
    if (rewards.empty()) return;  // the answer to a second tap must not hide the prizes of the first one
    for (const MailReward& reward : rewards) checkLimitedRecruit(reward.id);
    unpacked({rewards.begin(), rewards.end()});
}

// --- Announcements

std::optional<MSG_RESP_NOTICEEMAIL_TEMP> Mail::takeNotice() {
    if (m_notices.empty()) return {};
    const MSG_RESP_NOTICEEMAIL_TEMP notice = m_notices.front();
    m_notices.pop_front();
    return notice;
}

void Mail::Server_RespNoticeEmail(const MSG_RESP_NOTICEEMAIL& m) {
    const auto notices = Message::entries(m.notices, m.count);
    m_notices.insert(m_notices.end(), notices.begin(), notices.end());
}
