#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/Guild/ConsortiaViewFrame.h"
#include "Classes/UI/Guild/GuildAnnouncements.h"
#include "Classes/UI/Guild/GuildLists.h"
#include "Classes/UI/Guild/InviteFrame.h"
#include "Classes/UI/Guild/MyConsortiaCheckInAlertFrame.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/UI/Guild/MyConsortiaPresentFrame.h"
#include "Classes/UI/Guild/MyConsortiaRecruitAlertFrame.h"
#include "Classes/UI/Guild/MyConsortiaRenameFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"

namespace {

using Announcement = MSG_RESP_CONSORTIACHATBRO;

MyConsortiaFrame* guildWindow() { return MyConsortiaFrame::Instance(); }

// Sends an answer to other screens by `forOthers`, and then to a page of the guild's window, if that is open.
// The pages request their data when they open, so that they don't need earlier answers.
template <class Page, class Record>
void onReply(Page MyConsortiaFrame::*page, void (Page::*show)(const Record&),
             const Signal<const Record&>* forOthers = nullptr) {
    Messages::on<Record>([=](const Record& m) {
        if (forOthers) (*forOthers)(m);
        if (guildWindow()->IsShow()) (guildWindow()->*page.*show)(m);
    });
}

void installReplies() {
    using Screen = MyConsortiaFrame;
    onReply(&Screen::members, &GuildMembers::AppendItems_Member, &GuildLists::members);
    onReply(&Screen::members, &GuildMembers::Server_RespConsortiaAuthUser, &GuildLists::applicants);
    onReply(&Screen::vote, &GuildVote::AppendItems_Vote, &GuildLists::votes);
    onReply(&Screen::vote, &GuildVote::Server_RespConsortiaVote);
    onReply(&Screen::finder, &GuildFinder::Server_RespRankConsortia, &GuildLists::guilds);
    onReply(&Screen::finder, &GuildFinder::Server_RespRankConsortiaEx, &GuildLists::seasons);
    // The posts are filled even if the window is closed. That does no harm, since the page requests them anew
    // when it opens.
    Messages::on<MSG_RESP_CONSORTIA_RECRUITMENT_INFO>([](auto& m) {
        playerGuild->Server_RespConsortiaRecruiMentInfo(m);
        guildWindow()->posts.AppendItems_Recruit(m);
    });
    Messages::on(*ConsortiaViewFrame::Instance(), &ConsortiaViewFrame::RespConsortiaProclaim);
    Messages::on<MSG_RESP_CONSORTIA_INFO>([](auto& m) {
        if (guildWindow()->IsShow()) ConsortiaViewFrame::Instance()->Show(m.guild, m.season, guildWindow());
    });
    GuildLists::votes.listen([](auto& m) { playerGuild->hasVoted = m.voted == 1; });
    GuildLists::applicants.listen([](auto& m) {
        playerGuild->Server_RespConsortiaAuthUser(m);
        guildWindow()->showApplicantCount();
    });
    GuildLists::members.listen([](auto& m) { ConsortiaViewFrame::Instance()->RespConsortiaMember(m); });
}

// Closes a question about the guild that the player has left: its answer would lead back to the guild's
// screens.
void closeQuestions() {
    PayAlertFrame* payment = PayAlertFrame::Instance();
    AlertFrame* alert = AlertFrame::Instance();
    FrameManager::Instance()->closeTogether([=] {
        if (payment->isOpenFor({PayGuildPresentWithChips, PayGuildPresentWithItem, PayGuildPresent,
                                PayEditGuild, PayGuildBoss, PayGuildDomainBuild, PayGuildDomainBuff,
                                PayGuildHero}))
            payment->Close();
        if (alert->isOpenFor({AlertGrumbleAwake, AlertCancelGuildBuff, AlertRenameGuild, AlertPayStillCounted,
                              AlertReplaceGuildPost, AlertGuildHeroNeedsStar, AlertGuildHeroNeedsLeader}))
            alert->Close();
    });
}

void installNews() {
    GuildNews::left.listen(closeQuestions);
    Guild::checkInChanged.listen([](bool justNow) {
        guildWindow()->UpdateCheckIn();
        if (justNow && guildWindow()->IsShow()) MyConsortiaCheckInAlertFrame::Instance()->Show(guildWindow());
    });
    Guild::ownApplicationsChanged.listen([] {
        guildWindow()->finder.refreshJoinButtons();
        guildWindow()->posts.refreshJoinButtons();
        ConsortiaViewFrame::Instance()->refreshJoinButton();
    });
    Guild::postOver.listen([] { guildWindow()->posts.DoRequestConsortiaRecruiMentInfo(); });
    GuildNews::wasFull.listen([] {
        guildWindow()->finder.markFull();
        guildWindow()->posts.markFull();
    });
    Guild::applicantsChanged.listen([] { guildWindow()->Reflash(GuildApplicantsChanged); });
    Guild::presentAnswered.listen([] { MyConsortiaPresentFrame::Instance()->answered(); });
    Guild::settingsChanged.listen([] { guildWindow()->Reflash(GuildSettingsChanged); });
    const auto refresh = [](Announcement::Kind kind, GuildRefresh what) {
        GuildNews::on(kind, [=](const Announcement&) { guildWindow()->Reflash(what); });
    };
    refresh(Announcement::Joined, GuildMembersChanged);
    refresh(Announcement::Left, GuildMembersChanged);
    refresh(Announcement::JobChanged, GuildMembersChanged);
    refresh(Announcement::Donated, GuildPresentGiven);
    refresh(Announcement::WealthChanged, GuildChanged);
    refresh(Announcement::RenameItems, GuildPresentGiven);
    refresh(Announcement::Edited, GuildSettingsChanged);
    GuildNews::on(Announcement::Renamed, [](const Announcement&) {
        MyConsortiaRenameFrame::Instance()->RespOK();
        guildWindow()->Reflash(GuildSettingsChanged);
    });
    GuildNews::onMembership([](bool) {
        guildWindow()->Reflash(GuildIsAnother);
        ConsortiaViewFrame::Instance()->membershipChanged();
    });
}

// When the player confirms a change to members or to the guild's name, checks again whether he may make it.
void installQuestions() {
    const auto decide = [](E_ExitFrameType question, bool (*may)(), void (*done)(int64_t)) {
        ExitFrame::onOk(question, [=](const ExitFrame::Values& values) {
            if (may() && !values.empty()) done(values[0]);
        });
    };
    decide(AskLeaveGuild, Guild::isMember, RequestConsortiaDelMember);
    decide(AskDismissGuild, Guild::isLeader, RequestConsortiaDelMember);
    decide(AskSendAwayMember, Guild::isManager, RequestConsortiaDelMember);
    decide(AskHandOverGuild, Guild::isLeader, RequestConsortiaGiven);

    Alerts::ok(AlertRenameGuild, [](const AlertArgs& a) {
        if (Guild::isManager()) RequestEditConsortiaName(a.text);
        return true;
    });
    Alerts::ok(AlertReplaceGuildPost, [](int32_t wealth, bool unchecked) {
        MyConsortiaRecruitAlertFrame::Instance()->ShowCheck(wealth, unchecked);
    });
    Alerts::ok(AlertGiveKeepsakes, [](int /*task*/, int32_t missing) {
        MyConsortiaPresentFrame::Instance()->request(PresentKeepsakes, missing);
        return true;
    });

    PaidActions::on(PayGuildPresentWithChips, [](int32_t amount) {
        MyConsortiaPresentFrame::Instance()->request(PresentKeepsakes, amount);
    });
    PaidActions::on(PayGuildPresentWithItem, [](int /*item*/, int32_t amount) {
        MyConsortiaPresentFrame::Instance()->request(PresentRenameItems, amount);
    });
    PaidActions::on(PayGuildPresent, [](int32_t amount) { RequestConsortiaPresent(OtherPresent, amount); });
    PaidActions::on(PayFoundGuild, [](const PaidArgs&) { guildWindow()->editor.DoCreateConsortia(); });
    PaidActions::on(PayEditGuild, [](const PaidArgs&) { guildWindow()->editor.DoEditConsortia(); });
}

// --- The icons over the player's Club House

// Returns the activity whose reward the second icon opens. While a night is being fought on the guild's hill,
// returns `GuildActivityNone`, since the icon then leads to the hill.
E_ConsortiaActivityType rewardToOpen() {
    return Guild::isNightOn() ? GuildActivityNone : ConsortiaActivityFrame::withReward();
}

void openNotices(Building*) {
    guildWindow()->Show();
    playerGuild->isAskedToVote() ? guildWindow()->openVote() : guildWindow()->ChangeTab(GuildTabReview);
}

void openRewards(Building*) {
    if (const auto activity = rewardToOpen())
        return ConsortiaActivityFrame::Instance()->ShowActivity(activity);
    GetConsortiaPlayer()->GoToDomain(Guild::record(), "CD_GuildDefendFrame");
}

// Both icons may be shown at once: so they have different pictures.
std::string pictureOfNotices() {
    return playerGuild->isAskedToVote() ? "ui/res/main/letter.png" : "ui/res/Consortia/members.png";
}
std::string pictureOfRewards() {
    return rewardToOpen() ? "ui/res/bag/box.png" : "ui/res/defensivebattle/night_open.png";
}

// The first icon is for a vote or applications, the second for rewards that wait or a night that is being
// fought on the guild's hill.
void installHomeNews() {
    const auto noticesWait = [] { return playerGuild->isAskedToVote() || playerGuild->applicantCount() > 0; };
    const auto rewardsWait = [] {
        return Guild::isMember() && (Guild::isNightOn() || rewardToOpen() || playerDomain->nightsPay());
    };
    HomeNews::on(News::GuildNotices,
                 {.waits = noticesWait, .open = openNotices, .picture = pictureOfNotices});
    HomeNews::on(News::GuildRewards,
                 {.waits = rewardsWait, .open = openRewards, .picture = pictureOfRewards});
    PlayerHub::onTick([](float) {
        if (Building* house = GetMainPlayer()->GetBuildingByBaseId(Houses::ClubHouse))
            SceneManager::GetInstance()->GetSelfScene()->UpdateHouseTips(house);
    });
}

}  // namespace

void InstallGuildScreens() {
    Screens::add("MyConsortiaFrame", [] { return MyConsortiaFrame::Instance(); });
    Screens::add("ConsortiaViewFrame", [] { return ConsortiaViewFrame::Instance(); });
    Screens::add("ConsortiaActivityFrame", [] { return ConsortiaActivityFrame::Instance(); });
    Screens::add("InviteFrame", [] { return InviteFrame::Instance(); });
    Screens::add("MyConsortiaCheckInAlertFrame", [] { return MyConsortiaCheckInAlertFrame::Instance(); });
    Screens::add("MyConsortiaPresentFrame", [] { return MyConsortiaPresentFrame::Instance(); });
    Screens::add("MyConsortiaRecruitAlertFrame", [] { return MyConsortiaRecruitAlertFrame::Instance(); });
    Screens::add("MyConsortiaRenameFrame", [] { return MyConsortiaRenameFrame::Instance(); });
    installReplies();
    installNews();
    installQuestions();
    installHomeNews();
    InstallGuildAnnouncements();
    // After a visit to a member, opens the guild's window again on the guild's hill. In the town,
    // GameStateScreens.cpp does this.
    GameStateMgr::onPop([](int left, int entered) {
        if (left == StateVisit && entered == StateGuildDomain && Guild::isMember() &&
            GetMainPlayer()->entrance == EntranceGuild)
            guildWindow()->ShowFrame();
    });
}
