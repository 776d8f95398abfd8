#include "Classes/Logic/Guild/Guild.h"

#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

PerAccount<Guild> playerGuild{PlayerHub::Clear::Guild};

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;

enum : uint32_t {
    TextClubGone = 34245,
    TextClubFights = 34603,
    TextInvitationSent = 34650,
    TextAskedAlready = 34651,
    TextJustLeftTheirs = 34652,
    TextCantJoinYet = 34654,
    TextOnlyLeadersInvite = 34655,
    TextPowersChanged = 34768,
    TextNeedsNamePlates = 34782,
    TextClubFounded = 36029,
    TextNameTaken = 36030,
    TextBadName = 36031,
    TextInGuild = 36032,
    TextNoticeTooLong = 36033,
    TextPowerTooLow = 36034,
    TextCantPay = 36035,
    TextWelcome = 36036,
    TextFull = 36037,
    TextHasKnocked = 36038,
    TextWait = 36039,
    TextSaved = 36040,
    TextNotYoursToChange = 36041,
    TextNewLeader = 36045,
    TextJustLeftYours = 36164,
    TextLeaderCantLeave = 36169,
    TextRankTooLow = 36170,
    TextYouAreIn = 36176,
    TextInClubAlready = 36177,
    TextEnoughDeputies = 36181,
    TextTerritoryFoughtOver = 36240,
    TextClubsFight = 44045,
    TextCallIsUp = 115087,
    TextOnlyLeaderCalls = 115088,
    TextNoMember = 992502,
    TextIsLeader = 992504,
    TextIsVice = 992505,
    TextIsNoVice = 992506
};

// The text that the player sees for a result. No text is shown for results that aren't in `resultTexts`.
struct ResultText {
    uint16_t message;  // number of the answer with this result
    int32_t result;
    uint32_t text;
};
using Created = MSG_RESP_CREATECONSORTIA;
using Joined = MSG_RESP_JOINCONSORTIA2;
using JoinedFromPost = MSG_RESP_CONSORTIA_JOIN_FROM_RECRUITMENT;
using Invited = MSG_RESP_CONSORTIAINVITEPLAYER;
using Called = MSG_RESP_CONSORTIA_RECRUITMENT_PUBLISH;
using Donated = MSG_RESP_CONSORTIAPRESENT;
using Result = GuildResult;
constexpr ResultText resultTexts[] = {
    // A guild is founded.
    {2205, Created::Founded, TextClubFounded},
    {2205, Created::NameTaken, TextNameTaken},
    {2205, Created::BadName, TextBadName},
    {2205, Created::InGuild, TextInGuild},
    {2205, Created::BadNotice, TextNoticeTooLong},
    {2205, Created::TooWeak, TextPowerTooLow},
    {2205, Created::TooPoor, TextCantPay},
    // The settings are changed.
    {2211, Result::Edit::Done, TextSaved},
    {2211, Result::Edit::NotAllowed, TextNotYoursToChange},
    {2211, Result::Edit::TooPoor, TextCantPay},
    // A member donates.
    {2213, Donated::Given, Texts::ThankYou},
    // A member leaves or is removed.
    {2215, Result::Leave::NotAllowed, TextRankTooLow},
    {2215, Result::Leave::LeaderStays, TextLeaderCantLeave},
    {2215, Result::Leave::GuildsFightEachOther, TextClubsFight},
    {2215, Result::Leave::GuildFights, TextClubFights},
    {2215, Result::Leave::TerritoryFoughtOver, TextTerritoryFoughtOver},
    // A member gets or loses an office.
    {2220, Result::SetJob::NotPossible, TextEnoughDeputies},
    // The player applies to a guild.
    {2229, Joined::In, TextYouAreIn},
    {2229, Joined::Full, TextFull},
    {2229, Joined::Applied, TextHasKnocked},
    {2229, Joined::TooEarly, TextWait},
    // A player is invited.
    {2255, Invited::Sent, TextInvitationSent},
    {2255, Invited::Full, Texts::NoRoomLeft},
    {2255, Invited::InGuild, TextInClubAlready},
    {2255, Invited::NotAllowed, TextOnlyLeadersInvite},
    {2255, Invited::AskedAlready, TextAskedAlready},
    {2255, Invited::HasJustLeft, TextJustLeftTheirs},
    {2255, Invited::CantJoinYet, TextCantJoinYet},
    // An applicant is accepted or refused.
    {2293, Result::Decide::Full, TextFull},
    {2293, Result::Decide::InGuild, TextInClubAlready},
    // Any request about a guild.
    {2294, Result::Ask::GuildIsGone, TextClubGone},
    // The player accepts an invitation.
    {2301, Result::Accept::In, TextWelcome},
    {2301, Result::Accept::Full, TextFull},
    {2301, Result::Accept::InGuild, TextInGuild},
    {2301, Result::Accept::TooEarly, TextJustLeftYours},
    {2301, Result::Accept::NotPossible, Texts::NotNow},
    // The guild gets another name.
    {2308, Result::Rename::Done, TextSaved},
    {2308, Result::Rename::NameTaken, TextNameTaken},
    {2308, Result::Rename::TooFewPlates, TextNeedsNamePlates},
    {2308, Result::Rename::BadName, TextBadName},
    // The leader calls for members.
    {2371, Called::Published, TextCallIsUp},
    {2371, Called::NotAllowed, TextOnlyLeaderCalls},
    {2371, Called::TooPoor, Texts::ClubCantPay},
    // The player answers a call for members.
    {2376, JoinedFromPost::In, TextYouAreIn},
    {2376, JoinedFromPost::Applied, TextHasKnocked},
    {2376, JoinedFromPost::TooEarly, TextWait},
    {2376, JoinedFromPost::Full, TextFull},
};

template <class Answer>
void sayResult(const Answer& m) {
    for (const ResultText& row : resultTexts)
        if (row.message == m.head.id && row.result == int32_t(m.result)) return say(row.text);
}

void onResults(std::initializer_list<Number<GuildResult>> ids) {
    for (Number<GuildResult> id : ids) Messages::on<GuildResult>(id, [](auto& m) { sayResult(m); });
}

// Stores the guild's level, and how many members it allows.
void takeLevel(MSG_RESP_CONSORTIAMYSELF& guild, uint8_t level) {
    guild.level = level;  // levels count from 0 here, and from 1 in the table
    if (const T_ConsortiaLevelInfo* row = guildTables().GetConsortiaLvlInfo(uint8_t(level + 1)))
        guild.maxMembers = uint16_t(row->LeaguerNum);
}

// Returns the text about a new leader, or about the player's new office. `before` is his old one.
std::string officeText(const News& m, uint8_t before) {
    if (m.kind == News::JobChanged) {
        if (m.job == JobVice) return GetTextInfo(TextIsVice);
        return GetTextInfo(before == JobVice ? TextIsNoVice : TextPowersChanged);
    }
    if (Guild::isLeader()) return GetTextInfo(TextIsLeader);
    return engine::formatText(GetTextInfo(TextNewLeader), text(m.secondName));
}

constexpr bool isOffice(uint8_t job) { return job >= JobLeader && job <= JobReviewer; }

}  // namespace

// --- Rights

const MSG_RESP_CONSORTIAMYSELF& Guild::record() { return GetMainPlayer()->GetConsortiaMySelf(); }

void Guild::edit(const std::function<void(MSG_RESP_CONSORTIAMYSELF&)>& change) {
    MSG_RESP_CONSORTIAMYSELF guild = record();
    change(guild);
    GetMainPlayer()->SetConsortiaMySelf(guild);
    GuildNews::tellRecord();
}

bool Guild::isLeader() { return isMember() && record().leaderId == GetMainPlayer()->GetUserId(); }
bool Guild::isManager() { return isLeader() || (isMember() && record().job == JobVice); }

bool Guild::isReviewer() {
    if (isManager()) return true;
    const T_ConsortiaJob* title = guildTables().GetConsortiaJob(record().contribution);
    return isMember() && title && title->ID == JobReviewer;
}

bool Guild::HaveConsortiaAuthority(ConsortiaOpt option) {
    return isMember() && option < ConsortiaOpt::Count && record().job == JobLeader;
}

// While a night is running, its record is stored in place of the best night's record, with the time when the
// running night ends.
bool Guild::isNightOn() {
    return isMember() && record().defendRecordVideo && record().defendRecordLevel >= record().defendLevel &&
           uint32_t(record().defendRecordTime) > GetMainPlayer()->GetServerTime();
}

uint32_t Guild::refusal(const GuildToJoin& guild) {
    if (record().guildId != NoGuild) return TextInGuild;
    if (guild.members >= guild.maxMembers) return TextFull;
    if (int64_t(GetMainPlayer()->GetBattlePower()) < guild.neededPower) return TextPowerTooLow;
    return 0;
}

bool Guild::join(const GuildToJoin& guild, bool fromPost) {
    const uint32_t reason = refusal(guild);
    // A player without a name is asked for one, except if he can't join because he is in a guild.
    if (reason != TextInGuild && !GetMainPlayer()->CheckName()) return false;
    if (reason) {
        say(reason);
        return false;
    }
    playerGuild->m_appliedTo = guild.id;
    RequestJoinConsortia(guild.id, fromPost);
    return true;
}

// --- Login, time and a new day

void Guild::fill(const MSG_RESP_ROLEINFO& role) {
    m_checkedIn = role.guildCheckedIn == 1;
    m_donated = int32_t(role.guildDaily);
}

void Guild::tick(float seconds) {
    m_joinWait = std::max(m_joinWait - seconds, 0.f);
    const bool wasPublished = m_postTime > 0;
    m_postTime = std::max(m_postTime - seconds, 0.f);
    if (wasPublished && m_postTime == 0) postOver();
}

void Guild::beginDay() {
    m_donated = 0;
    m_checkedIn = false;
    checkInChanged(false);
    edit([](auto& guild) {
        guild.defendReward = uint16_t(std::max(guild.defendLevel - 1, 0));
        guild.defendFights = 0;
    });
    for (const char* screen : {"MyConsortiaPresentFrame", "CD_GuildDefendFrame"})
        Screens::close(screen, true);
}

// --- Joining and leaving

void Guild::SetConsortiaMySelf(const MSG_RESP_CONSORTIAMYSELF& guild) {
    const bool member = guild.guildId != NoGuild;
    // The player was removed from his guild while he was offline.
    if (!member && isMember()) leave();
    edit([&](auto& record) { record = guild; });
    m_joinWait = member ? 0.f : float(guild.leaderId);  // without a guild, `leaderId` has the seconds to wait
    // After a refusal, the player can apply again.
    if (!std::exchange(m_applications, {}).empty()) ownApplicationsChanged();
    if (!guild.voting) hasVoted = false;
    GuildNews::tellMembership(member);
    g_bDoCheckNotify = true;  // the guide to a first guild has waited for this
    if (member) StepManager::Instance()->PushGuideDelayCheck(Guide::ConsortiaActivity);
}

void Guild::Server_RespCreateConsortia(const MSG_RESP_CREATECONSORTIA& m) {
    sayResult(m);
    if (m.result != m.Founded) return;
    const Player* player = GetMainPlayer();
    MSG_RESP_CONSORTIAMYSELF guild{};
    guild.guildId = m.guildId;
    guild.userId = guild.leaderId = player->GetUserId();
    guild.battlePower = player->GetBattlePower();
    setText(guild.name, text(m.name));
    setText(guild.notice, text(m.notice));
    setText(guild.leaderName, player->GetName());
    guild.rankingPlace = m.rankingPlace;
    guild.neededPower = m.neededPower;
    guild.members = 1;
    guild.banner = m.banner;
    guild.job = JobLeader;
    guild.rank = m.rank;
    guild.defendLevel = 1;
    takeLevel(guild, 0);
    SetConsortiaMySelf(guild);
}

template <class Answer>
void Guild::Server_RespJoinConsortia(const Answer& m) {
    constexpr int32_t statisticsEvent = std::is_same_v<Answer, Joined> ? 130 : 1723;
    sayResult(m);
    if (m.result == m.Full) GuildNews::wasFull();
    if (m.result == m.Applied) {
        m_applications.insert(m_appliedTo);
        ownApplicationsChanged();
    }
    if (m.result == m.In) NC::Notify(NC::GuildJoined, statisticsEvent);
    if (m.result != m.TooEarly) return;
    m_joinWait = float(m.wait);
    GuildNews::tellMembership(false);
}

// Deletes the guild's data and the player's pledges, and closes the guild's screens. His buffs and the
// rewards that he has had are kept.
void Guild::leave() {
    // A removed player may suddenly be in his town: the message explains it.
    say(engine::formatText(GetTextInfo(TextNoMember), text(record().name)));
    edit([](auto& guild) {
        guild.guildId = NoGuild;
        guild.buffCount = guild.level = 0;
    });
    GetMainPlayer()->SetConsortiaWealth(0);
    m_postTime = 0;
    m_applicantCount = 0;
    GuildNews::left();
    constexpr int64_t guides = guideBit(Guide::MyConsortia) | guideBit(Guide::ConsortiaBuff) |
                               guideBit(Guide::ConsortiaBoss) | guideBit(Guide::JoinConsortia) |
                               guideBit(Guide::ConsortiaActivity);
    if (StepManager::Instance()->GetCurGuideSub() & guides) StepManager::Instance()->Pause();
    for (const char* screen :
         {"MyConsortiaFrame", "MyConsortiaPresentFrame", "MyConsortiaRenameFrame",
          "MyConsortiaRecruitAlertFrame", "MyConsortiaCheckInAlertFrame", "InviteFrame",
          "ConsortiaActivityFrame", "FlameFrame", "ConsortiaBossFrame", "ConsortiaBattleFrame",
          "ConsortiaBattleMemberFrame", "TerritoryRankFrame", "TerritoryEnrollFrame", "TerritoryFrame"})
        Screens::close(screen, true);
    if (GameLogic::Instance()->GetState() == StateFlame) Alerts::ask(AlertNotNow);  // leads back to the town
    GuildNews::tellMembership(false);
    City::refresh();
    RequestJoinConsortia(NoGuild);  // the answer says how long the player has to wait for the next guild
}

// --- News of the guild

// Updates the guild's record from the news.
static void takeNews(MSG_RESP_CONSORTIAMYSELF& guild, const News& m) {
    const int64_t me = GetMainPlayer()->GetUserId();
    switch (News::Kind(m.kind)) {
        case News::Joined: ++guild.members; break;
        case News::Left:
            if (m.userId != me && guild.members > 0) --guild.members;
            break;
        case News::Donated:
            if (m.userId == me) guild.contribution += m.amount;
            break;
        case News::Edited:
            guild.neededPower = m.neededPower;
            guild.banner = m.banner;
            setText(guild.notice, text(m.notice));
            break;
        case News::NewLeader:
            guild.leaderId = m.secondId;
            setText(guild.leaderName, text(m.secondName));
            if (m.secondId == me)
                guild.job = JobLeader;
            else if (m.userId == me)
                guild.job = JobNone;
            break;
        case News::BossOpened:
        case News::BossOver: guild.bossOpen = m.kind == News::BossOpened; break;
        case News::JobChanged:
            if (m.userId == me) guild.job = m.job;
            break;
        case News::Renamed: setText(guild.name, text(m.name)); [[fallthrough]];
        case News::RenameItems: guild.renameItems = m.renameItems; break;
        case News::DefendValues:
            guild.defendLevel = m.defendLevel;
            guild.defendReward = m.defendReward;
            guild.defendFights = m.defendFights;
            guild.defendRecordLevel = m.defendRecordLevel;
            guild.defendRecordTime = m.defendRecordTime;
            guild.defendRecordVideo = m.defendRecordVideo;
            break;
        case News::BuffRaised:
        case News::WealthChanged:
        case News::BossTimeSet:
        case News::FlameLit:
        case News::GiftWaits:
        case News::DomainBuilding:
        case News::HeroJoined:
        case News::KindCount: break;  // other features handle these
    }
}

void Guild::Server_RespConsortiaChatBro(const MSG_RESP_CONSORTIACHATBRO& m) {
    const int64_t me = GetMainPlayer()->GetUserId();
    const uint8_t before = record().job;
    edit([&](MSG_RESP_CONSORTIAMYSELF& guild) {
        guild.wealth = m.wealth;
        takeLevel(guild, m.level);
        takeNews(guild, m);
    });
    if (m.kind == News::Donated && m.userId == me) m_donated += m.amount;
    if (m.kind == News::Left && m.userId == me) leave();
    // If the guild has another leader, or the player another office, the guild's screen closes, since it may
    // show buttons for the old rights.
    const bool ownOffice =
        m.kind == News::JobChanged && m.userId == me && (isOffice(before) || isOffice(m.job));
    if ((m.kind == News::NewLeader || ownOffice) && Screens::isShown("MyConsortiaFrame")) {
        Screens::close("MyConsortiaFrame", true);
        Alerts::ask(AlertPowersChanged);
        Alerts::setTip(officeText(m, before));
    }
    GuildNews::tell(m);
}

void Guild::Server_RespConsortiaAuthUser(const MSG_RESP_CONSORTIAAUTHUSER& m) {
    const int before = std::exchange(m_applicantCount, m.total);
    const auto listed = Message::entries(m.applicants, m.count);
    if (m_applicantCount > before && !listed.empty()) applicantCame(text(listed.back().name));
}

void Guild::Server_RespConsortiaCheckIn(const MSG_RESP_CONSORTIACHECKIN& m) {
    if (m.result) return;
    m_checkedIn = true;
    GetMainPlayer()->SetConsortiaWealth(m.wealth);
    checkInChanged(true);
}

void Guild::Server_RespConsortiaRecruiMentInfo(const MSG_RESP_CONSORTIA_RECRUITMENT_INFO& message) {
    m_postTime = float(message.seconds);
}

void InstallGuild() {
    Guild* guild = &*playerGuild;
    PlayerHub::on(PlayerHub::Snapshot::Guild, [=](const MSG_RESP_ROLEINFO& role) { guild->fill(role); });
    PlayerHub::on(PlayerHub::Tick::Guild, [=](float seconds) { guild->tick(seconds); });
    PlayerHub::on(PlayerHub::Daily::Guild, [=] { guild->beginDay(); });

    onResults({2211, 2215, 2220, 2294, 2301, 2308});
    Messages::on<GuildResult>(2293, [](auto& m) {
        sayResult(m);
        if (m.result == Result::Decide::Done || m.result == Result::Decide::InGuild)
            Guild::applicantsChanged();
    });
    Messages::on(*guild, &Guild::Server_RespCreateConsortia);
    Messages::on<MSG_RESP_CONSORTIAMYSELF>([=](auto& m) { guild->SetConsortiaMySelf(m); });
    Messages::on<MSG_RESP_CONSORTIAPRESENT>([](auto& m) {
        constexpr uint32_t textNoItems = 34785;
        Guild::presentAnswered();
        if (m.kind == PresentRenameItems && m.result == m.Refused) return say(textNoItems);
        sayResult(m);
    });
    Messages::on(*guild, &Guild::Server_RespJoinConsortia<Joined>);
    Messages::on(*guild, &Guild::Server_RespJoinConsortia<JoinedFromPost>);
    Messages::on<Invited>([](auto& m) { sayResult(m); });
    Messages::on(*guild, &Guild::Server_RespConsortiaChatBro);
    Messages::on(*guild, &Guild::Server_RespConsortiaCheckIn);
    Messages::on<Called>([](auto& m) {
        sayResult(m);
        if (m.result == m.Published) RequestConsortiaRecruiMentInfo(0);
    });
}
