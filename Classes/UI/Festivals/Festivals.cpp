// Installs the festivals, and the guide to the Fair Tent.
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Festivals/PlayerFestival.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Festivals/FestExchangePopFrame.h"
#include "Classes/UI/Festivals/FestivalFrame.h"
#include "Classes/UI/Festivals/FestivalHeroSelectFrame.h"
#include "Classes/UI/Festivals/FestivalItem.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Racing/ArenaFrame.h"

namespace {

// The tent in the town; null before the town is loaded.
INode* fairTent() {
    const NormalMap* map = SceneManager::GetInstance()->GetSelfScene()->GetMapLayer();
    return map ? map->GetMapNode(FairTent) : nullptr;
}

// Shows the text that the server has chosen for the festival, points at the tent, and opens the festival.
class GuideFrameFestival : public IGuideFrame {
    static constexpr int Opens = 1;  // name of a step

public:
    GuideFrameFestival()
        : IGuideFrame(Guide::Festival,
                      {{},  // `_doStep` shows the text
                       {.act = [] { return fairTent() ? GuideTurn::show() : GuideTurn::to(Opens); },
                        .target = [] { return guide::nodeInView(fairTent()); }},
                       {.name = Opens, .act = [] {
                            FestivalFrame::Instance()->Show();
                            return GuideTurn::end();
                        }}}) {}
    static GuideFrameFestival* Instance() { return single<GuideFrameFestival>(); }

protected:
    GuideBegin begins() override {
        return guide::isQuietCity() && playerFestivals->IsOpen() ? GuideBegin::Now : GuideBegin::Later;
    }
    void _doStep() override {
        const bool isFirst = m_step == 0;  // read first, since `IGuideFrame::_doStep` changes `m_step`
        IGuideFrame::_doStep();
        const auto* festival = isFirst ? playerFestivals->GetFestivalInfoOpen() : nullptr;
        if (festival) _setContent(GuidePanel::Main, GetTextInfo(festival->guideText));
    }
};

}  // namespace

void InstallFestivals() {
    Messages::on(*playerFestivals, &PlayerFestival::Server_RespFestivalInfo);
    Messages::on(*playerFestivals, &PlayerFestival::Server_RespFestivalExchange);
    Messages::on<MSG_RESP_FESTIVAL_BATTLE_ITEM>([](auto& m) {
        playerFestivals->Server_RespFestivalBattleItem(m);
        // Contests show their result before the server knows it.
        ArenaFrame::Instance()->RespFestivalBattleItem();
    });
    PlayerHub::on(PlayerHub::Tick::Festivals, [](float seconds) {
        playerFestivals->Update(seconds);
        FestivalFrame::Instance()->Update();
    });
    PlayerFestival::changed.listen([] { FestivalFrame::Instance()->Refresh(); });
    PlayerFestival::swapped.listen([] { FestivalFrame::Instance()->RespFestivalExchangeSuccess(); });
    PlayerFestival::emptied.listen(StopFestivalRewardEffect);
    HomeNews::onRefreshSigns([] { playerFestivals->UpdateFestivalBuilding(); });
    GameLogic::onSwitch([](const GameStateInfo&, const GameStateInfo& to) {
        if (to.clearsFestivalItems) playerFestivals->CleanFestivalBattleItemEvent();
    });
    CItemMgr::onCountChanged([](ItemInfo item) { playerFestivals->itemCounted(item.id); });
    Notices::on(Notices::FestivalGuide, [] {
        return !StepManager::Instance()->isResting() && playerFestivals->CheckFestivalGuide();
    });
    Alerts::ok(AlertSwapHeroes,
               [](const AlertArgs&) { return FestivalFrame::Instance()->DoRequestFestivalExchange(); });
    InfoHelpFrame::festivalText = [] {
        const auto* festival = playerFestivals->GetFestivalInfo(FestivalFrame::Instance()->festival());
        return festival ? festival->helpText : 0;
    };
    Screens::add("FestivalFrame", [] { return FestivalFrame::Instance(); });
    Screens::add("FestExchangePopFrame", [] { return FestExchangePopFrame::Instance(); });
    Screens::add("FestivalHeroSelectFrame", [] { return FestivalHeroSelectFrame::Instance(); });
    Screens::add("GuideFrameFestival", [] { return GuideFrameFestival::Instance(); });
}
