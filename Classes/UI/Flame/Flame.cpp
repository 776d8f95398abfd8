// Installs the screens of the guild's flame.
#include "Classes/Logic/Flame/Flame.h"

#include <vector>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Flame/FlameBattleFrame.h"
#include "Classes/UI/Flame/FlameFrame.h"
#include "Classes/UI/Flame/FlameRewardFrame.h"
#include "Classes/UI/Guild/ConsortiaActivityFrame.h"

namespace {

// Called when the game's state has changed from `left` to `entered`. After a fight, opens the list of thieves
// who are still on their way.
void returned(int left, int entered) {
    if (left != StateFlame) return;
    SceneManager::GetInstance()->DeleteScene(SceneKind::HeroBattle);
    if (entered != StateMainCity && entered != StateGuildDomain) return;
    if (Guild::isMember())
        FlameFrame::Instance()->Show(FlameDefendList, ConsortiaActivityFrame::Instance());
    else
        FlameFrame::Instance()->Close();
}

// The reward that waits for the player, until he takes it on the flame's screen.
std::vector<Goods> waitingReward(const Flame& flame) {
    return flame.info().rewardWaits ? flame.reward().goods() : std::vector<Goods>();
}

void refresh() {
    FlameFrame::Instance()->Reflash();
    FlameBattleFrame::Instance()->showGain();
    ConsortiaActivityFrame::Instance()->Reflash(GuildActivityFlame);
}
void refreshHeroes() {
    if (FlameFrame::Instance()->IsShow()) FlameFrame::Instance()->heroes.ReflashFlameFreeHero();
    FlameFrame::Instance()->Reflash();
}

// In each handler, the rules get the answer before the screens, which show what the rules have stored.
void handleAnswers(Flame* flame) {
    Messages::on<MSG_RESP_FLAME_INFO>([=](auto& m) {
        flame->Server_RespFlameInfo(m);
        refresh();
    });
    Messages::on<MSG_RESP_FLAME_RANK>([=](auto& m) {
        flame->Server_RespFlameRank(m);
        FlameFrame::Instance()->guilds.AppendRankInfo(m);
        refresh();
    });
    Messages::on<MSG_RESP_FLAME_GRAB_HERO>([=](auto& m) {
        flame->Server_RespFlameGrabHero(m);
        FlameFrame* window = FlameFrame::Instance();
        if (window->isOn(FlameGrab)) window->heroes.RespFlameGrabHero(m);
        refresh();
    });
    Messages::on<MSG_RESP_FLAME_DEFEND_LIST>([=](auto& m) {
        flame->Server_RespFlameDefendList(m);
        FlameFrame::Instance()->thieves.AppendDefendInfo(m);
        refresh();
    });
    Messages::on<MSG_RESP_FLAME_RECORD>([](auto& m) {
        FlameFrame::Instance()->records.AppendFlameRecordInfo(m);
        refresh();
    });
    Messages::on<MSG_RESP_FLAME_GRAB>([=](auto& m) {
        flame->Server_RespFlameGrab(m);
        refreshHeroes();
    });
    Messages::on<MSG_RESP_FLAME_DEFEND_HERO>([=](auto& m) {
        flame->Server_RespFlameDefendHero(m);
        if (FlameFrame::Instance()->IsShow()) FlameFrame::Instance()->heroes.freeHeroesCame();
        FlameFrame::Instance()->Reflash();
    });
    Messages::on<MSG_RESP_FLAME_DEFEND>([=](auto& m) {
        if (!flame->Server_RespFlameDefend(m)) return;
        GameStateMgr::Instance()->PushGameState(StateFlame);
        FlameBattleFrame::Instance()->SetFlameDefendInfo(m);
    });
    Messages::on<MSG_RESP_FLAME_REWARD>([=](auto& m) {
        if (!flame->Server_RespFlameReward(m)) return;
        FlameFrame* flames = FlameFrame::Instance();
        flames->Reflash();
        playerNotices->tell(
            [=] { FlameRewardFrame::Instance()->Show(m, flames->IsShow() ? flames : nullptr); });
    });
}

void addGuildActivity(Flame* flame) {
    ConsortiaActivityFrame::add(
        GuildActivityFlame,
        {.state =
             [=] {
                 constexpr uint32_t textBeginsIn = 101008, textBurns = 44034;
                 const int64_t wait = flame->opensIn();
                 return GuildActivity::State{.isKnown = flame->isKnown(),
                                             .tip = wait > 0 ? textBeginsIn : textBurns,
                                             .seconds = wait,
                                             .rewards = waitingReward(*flame)};
             },
         .ask = RequestFlameInfo,
         .enter = [](FormBase* list) { FlameFrame::Instance()->Show(FlameOverview, list); },
         .help = [](BaseFrame* list) { EventHelpFrame::Instance()->Show(list, EventHelpFlame); }});
}

}  // namespace

void InstallFlame() {
    Screens::add("FlameFrame", [] { return FlameFrame::Instance(); });
    Screens::add("FlameBattleFrame", [] { return FlameBattleFrame::Instance(); });
    Screens::add("FlameRewardFrame", [] { return FlameRewardFrame::Instance(); });
    Flame* flame = &*playerFlame;
    handleAnswers(flame);
    Flame::grabsChanged.listen([] {
        FlameFrame* window = FlameFrame::Instance();
        if (window->isOn(FlameGrab)) window->heroes.ReflashSelGrabHero();
    });
    BattleHub::get().flameBattleEnd = [](bool won) { FlameBattleFrame::Instance()->BattleEnd(won); };
    GameStateMgr::onPop(returned);
    GuildNews::left.listen([=] { *flame = {}; });
    GuildNews::onMembership([=](bool member) {
        if (!member) return;
        flame->enter();
        if (!flame->isKnown()) RequestFlameInfo();
    });
    GuildNews::on(MSG_RESP_CONSORTIACHATBRO::FlameLit, [](const auto&) { RequestFlameInfo(); });
    PlayerHub::on(PlayerHub::Tick::Flame, [=](float seconds) {
        FlameFrame* window = FlameFrame::Instance();
        const bool isWatched = window->IsShow() || ConsortiaActivityFrame::Instance()->IsShow();
        flame->tick(seconds, isWatched, window->records.part());
        window->Update(seconds);
        FlameBattleFrame::Instance()->Update(seconds);
    });
    addGuildActivity(flame);
}
