// Items, gifts, tasks, and the games of the fair.
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemShops.h"
#include "Classes/Logic/Gifts/LimitedPacks.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/RewardTask/RewardTasks.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/GuildBattleMessages.h"
#include "Classes/Net/NetCenter/RewardTaskMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Activity/OnlineAwardFrame.h"
#include "Classes/UI/Bag/AutoOpenGiftPopFrame.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/Bag/ItemBatchBuyPopFrame.h"
#include "Classes/UI/Bag/ItemInfoAlertFrame.h"
#include "Classes/UI/Bag/ItemInfoPopFrame.h"
#include "Classes/UI/Bag/ItemUsePopFrame.h"
#include "Classes/UI/Festivals/FestExchangePopFrame.h"
#include "Classes/UI/Festivals/FestivalHeroSelectFrame.h"
#include "Classes/UI/Gifts/LimPackAlertFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/RewardTask/DraughtFrame.h"
#include "Classes/UI/RewardTask/RewardAlertFrame.h"
#include "Classes/Widgets/D_Frame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/samples/All.h"

namespace {

enum : uint32_t { TextFairOpens = 994273, TextFair = 994281 };

constexpr const char *Fair = "ActivityExFrame", *FairContent = "RightCanvas.ContentCanvas";

void openAtFair(int tab, int mark) {
    Screens::show(Fair);
    const D_Frame* page = Screens::get(Fair)->layout();
    if (!page) return;
    until([=] { return page->Find<D_ListBox>("LeftCanvas.AcListBox")->Count() > 0; }, 300);
    guide::press(Fair, "TopCanvs.Btn_" + std::to_string(tab))();
    guide::press(guide::row(Fair, "LeftCanvas.AcListBox", "ItemCanvs", mark))();
    until([=] { return page->Find(FairContent)->isVisible(); }, 300);
}

// Opens a game of the fair, as a player does.
void playAtFair(int mark, const std::string& game) {
    openAtFair(2, mark);
    guide::press(Fair, std::string(FairContent) + "." + game + "Canvas.Btn")();
    frames(10);
}

}  // namespace

Samples thingsSamples() {
    static const auto hero = [] { return GetMainPlayer()->GetHeroList().begin()->second; };
    return {
        {"GetRewardFrame",
         [] {
             GetRewardFrame::Instance()->Show({.rewards = {{RewardItem, 16, 3}, {RewardMoney, 0, 900}}});
         }},
        {"FestExchangePopFrame", [] { FestExchangePopFrame::Instance()->Show(1, 4); }},
        {"FestivalHeroSelectFrame",
         [] {
             FestivalHeroSelectFrame::Instance()->Show({241, 1, 1}, 0);
         }},
        {"LimPackAlertFrame",
         [] {
             RequestTriggerGiftLack(uint32_t(hero()->GetID()), MSG_REQUEST_TRIGGERGIFT_LACK::Promotion);
             // Waits for the pack, since its window would otherwise open a second time.
             until([] { return limitedPacks->announced(); }, 100);
             LimPackAlertFrame::Instance()->Show();
         }},
        {"ItemInfoPopFrame", [] { ItemInfoPopFrame::Instance()->Show(ItemInfoOwned, 16, 3); }},
        {"ItemUsePopFrame", [] { ItemUsePopFrame::Instance()->UseItem(UsePlainly, 16); }},
        {"ItemInfoAlertFrame",
         [] {
             ItemInfoAlertFrame::Instance()->RespUseItemInfo({{}, {16, 1}, 0});
         }},
        {"AutoOpenGiftPopFrame",
         [] {
             MSG_RESP_GETITEMGIFT gift{2506};
             gift.gift = SurpriseParcel, gift.left = 3;
             gift.itemCount = 3;
             gift.items[0] = {16, 3}, gift.items[1] = {18, 1}, gift.items[2] = {71, 2};
             AutoOpenGiftPopFrame::Instance()->GoShowItem(gift);
         }},
        {"DraughtFrame", [] { DraughtFrame::Instance()->GoShow(11101); }},
        {"BingoFrame", [] { playAtFair(5, "Bingo"); }},
        {"TruntableFrame", [] { playAtFair(11, "Truntable"); }},
        {"SmashEggFrame", [] { playAtFair(31, "SmashEgg"); }},
        {"SmashEggRewardFrame",
         [] { playAtFair(31, "SmashEgg"), guide::press("SmashEggFrame", "CanvasReward")(); }},
        {"TreasureFrame", [] { playAtFair(51, "Treasure"); }},
        {"LuckMallFrame", [] { playAtFair(61, "LuckMall"); }},
        {"OnlineAwardFrame", [] { OnlineAwardFrame::Instance()->Show(GetTextInfo(TextFairOpens)); }},
        {"RewardTaskFrame",
         [] {
             if (rewardTasks->state() != RewardTasks::Running) RequestBattletaskguide();
             until([] { return rewardTasks->state() == RewardTasks::Running; }, 300);
             Screens::show("RewardTaskFrame");
         }},
        {"RewardAlertFrame",
         [] { RewardAlertFrame::Instance()->ShowCBReward({.head = {}, .honor = 300, .score = 20}); }},
        {"PlayerBackAlertFrame",
         [] {
             MSG_RESP_PUSHUSER_REWARD gift{.itemCount = 2};
             setText(gift.title, GetTextInfo(TextFair));
             setText(gift.text, GetTextInfo(TextFairOpens));
             gift.items[0] = {3, 16, RewardItem, 0}, gift.items[1] = {5'000, 0, RewardMoney, 0};
             Messages::dispatch(Message(gift));
             Screens::show("PlayerBackAlertFrame");
         }},
        {"ItemBatchBuyPopFrame", [] { ItemBatchBuyPopFrame::Instance()->BuyItem(Best3Shop, 51, 1); }},
    };
}

Pages thingsPages() {
    return {
        {Fair, {"bingo", [] { openAtFair(2, 5); }}},    {Fair, {"turntable", [] { openAtFair(2, 11); }}},
        {Fair, {"eggs", [] { openAtFair(2, 31); }}},    {Fair, {"chests", [] { openAtFair(2, 51); }}},
        {Fair, {"stall", [] { openAtFair(2, 61); }}},   {Fair, {"heroes", [] { openAtFair(2, 21); }}},
        {Fair, {"savings", [] { openAtFair(2, 41); }}}, {Fair, {"card", [] { openAtFair(2, 71); }}},
    };
}
