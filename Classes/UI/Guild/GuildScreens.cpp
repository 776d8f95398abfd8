#include "Classes/UI/Guild/GuildScreens.h"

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
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"
#include "Classes/UI/Guild/ConsortiaViewFrame.h"
#include "Classes/UI/Guild/GuildAnnouncements.h"
#include "Classes/UI/Guild/InviteFrame.h"
#include "Classes/UI/Guild/MyConsortiaCheckInAlertFrame.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/UI/Guild/MyConsortiaPresentFrame.h"
#include "Classes/UI/Guild/MyConsortiaRecruitAlertFrame.h"
#include "Classes/UI/Guild/MyConsortiaRenameFrame.h"

namespace {

using Announcement = MSG_RESP_CONSORTIACHATBRO;

// Passes an answer to a page of the guild's window if it is open. The pages request their data when they
// open, so that they don't need earlier answers.
template <class Part, class Record>
void onReply(Part MyConsortiaFrame::*part, void (Part::*show)(const Record&),
             const Signal<const Record&>* others = nullptr) {
    Messages::on<Record>([=](const Record& m) {
        if (others) (*others)(m);
        MyConsortiaFrame* screen = MyConsortiaFrame::Instance();
        if (screen->IsShow()) (screen->*part.*show)(m);
    });
}

void installReplies() {
    using Screen = MyConsortiaFrame;
    onReply(&Screen::members, &GuildMembers::AppendItems_Member, &GuildLists::members);
    onReply(&Screen::members, &GuildMembers::Server_RespConsortiaAuthUser, &GuildLists::visitors);
    onReply(&Screen::vote, &GuildVote::AppendItems_Vote, &GuildLists::votes);
    onReply(&Screen::vote, &GuildVote::Server_RespConsortiaVote);
    onReply(&Screen::finder, &GuildFinder::Server_RespRankConsortia, &GuildLists::guilds);
    onReply(&Screen::finder, &GuildFinder::Server_RespRankConsortiaEx, &GuildLists::seasons);
    Messages::on<MSG_RESP_CONSORTIA_RECRUITMENT_INFO>([](auto& m) {
        playerGuild->Server_RespConsortiaRecruiMentInfo(m);
        MyConsortiaFrame::Instance()->posts.AppendItems_Recruit(m);
    });
    Messages::on(*ConsortiaViewFrame::Instance(), &ConsortiaViewFrame::RespConsortiaProclaim);
    Messages::on<MSG_RESP_CONSORTIA_INFO>([](auto& m) {
        if (MyConsortiaFrame::Instance()->IsShow())
            ConsortiaViewFrame::Instance()->Show(m.guild, m.season, MyConsortiaFrame::Instance());
    });
    GuildLists::votes.listen([](auto& m) { playerGuild->hasVoted = m.voted == 1; });
    GuildLists::visitors.listen([](auto& m) {
        playerGuild->Server_RespConsortiaAuthUser(m);
        MyConsortiaFrame::Instance()->showApplicantCount();
    });
    GuildLists::members.listen([](auto& m) { ConsortiaViewFrame::Instance()->RespConsortiaMember(m); });
}

void installNews() {
    Guild::checkInChanged.listen([](bool justNow) {
        MyConsortiaFrame* screen = MyConsortiaFrame::Instance();
        screen->UpdateCheckIn();
        if (justNow && screen->IsShow()) MyConsortiaCheckInAlertFrame::Instance()->Show(screen);
    });
    Guild::ownApplicationsChanged.listen([] {
        MyConsortiaFrame::Instance()->finder.refreshJoinButtons();
        MyConsortiaFrame::Instance()->posts.refreshJoinButtons();
        ConsortiaViewFrame::Instance()->showJoin();
    });
    Guild::postOver.listen([] { MyConsortiaFrame::Instance()->posts.DoRequestConsortiaRecruiMentInfo(); });
    GuildNews::wasFull.listen([] {
        MyConsortiaFrame::Instance()->finder.markFull();
        MyConsortiaFrame::Instance()->posts.markFull();
    });
    Guild::applicantsChanged.listen([] { MyConsortiaFrame::Instance()->Reflash(GuildApplicantsChanged); });
    Guild::settingsChanged.listen([] { MyConsortiaFrame::Instance()->Reflash(GuildSettingsChanged); });
    const auto refresh = [](Announcement::Kind kind, GuildRefresh what) {
        GuildNews::on(kind, [=](const Announcement&) { MyConsortiaFrame::Instance()->Reflash(what); });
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
        MyConsortiaFrame::Instance()->Reflash(GuildSettingsChanged);
    });
    GuildNews::onMembership([](bool) {
        MyConsortiaFrame::Instance()->Reflash(GuildIsAnother);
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
        RequestConsortiaPresent(PresentKeepsakes, missing);
        return true;
    });

    PaidActions::on(PayGuildPresentWithChips,
                    [](int32_t amount) { RequestConsortiaPresent(PresentKeepsakes, amount); });
    PaidActions::on(PayGuildPresentWithItem, [](int /*item*/, int32_t amount) {
        RequestConsortiaPresent(PresentRenameItems, amount);
    });
    PaidActions::on(PayGuildPresent, [](int32_t amount) { RequestConsortiaPresent(OtherPresent, amount); });
    PaidActions::on(PayFoundGuild,
                    [](const PaidArgs&) { MyConsortiaFrame::Instance()->editor.DoCreateConsortia(); });
    PaidActions::on(PayEditGuild,
                    [](const PaidArgs&) { MyConsortiaFrame::Instance()->editor.DoEditConsortia(); });
}

// Shows icons over the player's Club House: for a vote or applications, and for rewards that wait or a night
// that is being fought on the guild's hill.
void installHomeNews() {
    using List = ConsortiaActivityFrame;
    HomeNews::on(
        News::GuildNotices,
        {.waits = [] { return playerGuild->isAskedToVote() || playerGuild->visitors() > 0; },
         .open =
             [](Building*) {
                 MyConsortiaFrame::Instance()->Show();
                 playerGuild->isAskedToVote() ? MyConsortiaFrame::Instance()->openVote()
                                              : MyConsortiaFrame::Instance()->ChangeTab(GuildTabReview);
             },
         .picture = []() -> std::string {
             return playerGuild->isAskedToVote() ? "ui/res/main/letter.png" : "ui/res/Consortia/members.png";
         }});
    HomeNews::on(News::GuildRewards,
                 {.waits =
                      [] {
                          return Guild::isMember() &&
                                 (Guild::isNightOn() || List::withReward() || playerDomain->nightsPay());
                      },
                  .open =
                      [](Building*) {
                          if (const auto activity = List::withReward(); activity && !Guild::isNightOn())
                              return List::Instance()->ShowActivity(activity);
                          GetConsortiaPlayer()->GoToDomain(Guild::record(), "CD_GuildDefendFrame");
                      },
                  // Both icons may be shown at once: so they have different pictures.
                  .picture = []() -> std::string {
                      return !Guild::isNightOn() && List::withReward()
                                 ? "ui/res/bag/box.png"
                                 : "ui/res/defensivebattle/night_open.png";
                  }});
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
            MyConsortiaFrame::Instance()->ShowFrame();
    });
}
