// The town, its shop, and windows that any screen may open.
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/Row.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Data/Tinyxml_loader.h"
#include "Classes/Data/VipLevels.h"
#include "Classes/Logic/Goblin/Player_Npc.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Start/InfoFeeds.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Barracks/BarracksAllFrame.h"
#include "Classes/UI/Barracks/BarracksFrame.h"
#include "Classes/UI/Barracks/TrainingFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Goblin/NpcAlertFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/Login/AnnounceFrame.h"
#include "Classes/UI/Shop/BuySkinFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Shop/PayItemAlertFrame.h"
#include "Classes/UI/Shop/PayWithItemFrame.h"
#include "Classes/UI/Shop/SceneSkinAlertFrame.h"
#include "Classes/UI/Shop/ShopFrame.h"
#include "Classes/UI/SignIn/PaySignAlertFrame.h"
#include "Classes/UI/Town/BuildEvolutionFrame.h"
#include "Classes/UI/Town/BuildUpgradeAddTimeFrame.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "tools/sheet/samples/All.h"

namespace {

// Builds two tables that pair a window's name with a function that puts the window into a chosen
// state. Building them opens nothing: the lambdas fetch the main player, the texts and the shared
// window instances when they are run, so those must be ready by then. townSamples opens windows
// with made-up data, while townPages goes on to a further state, by a call on the window or by
// pressing its controls through guide. Some pages call no Show and work on the window as they find
// it.
enum : uint32_t { TextFairOpens = 994273, TextFair = 994281 };

// Shows an announcement of the operators, even if the window is open already.
void announce(E_AnnounceType type, const std::string& text) {
    AnnounceFrame* window = AnnounceFrame::Instance();
    // The window is one shared instance, and three pages below use it with different types.
    // Closing it first lets Show start from a closed window whichever page ran before.
    window->Close();
    window->SetAnnounce(text);
    window->Show(type);
}

}  // namespace

// Some entries change the player or shared data before they show their window, and nothing here
// undoes that. A later sample therefore sees those changes, for example the work time of building
// 4.
Samples townSamples() {
    // Being static, this helper can be used by the lambdas below without a capture. It looks the
    // player up on each call, and kind must fit in 8 bits, as the cast would turn 256 into 0.
    static const auto building = [](int kind) { return GetMainPlayer()->GetBuildingByBaseId(uint8_t(kind)); };
    return {
        {"AlertFrame", [] { AlertFrame::Instance()->Show(AlertNoSparks); }},
        {"BarracksAllFrame",
         [] {
             // The key is the ID of the player's own building, not its base kind 3. Assigning
             // replaces what was stored there, so opening the sample twice still leaves these two
             // pairs.
             GetMainPlayer()->lostSoldiers[building(3)->GetID()] = {{1, 3}, {2, 2}};
             BarracksAllFrame::Instance()->Show();
         }},
        {"BarracksFrame", [] { BarracksFrame::Instance()->Show(building(3)->GetID()); }},
        {"BuySkinFrame", [] { BuySkinFrame::Instance()->Show(7, BuySkinForGood); }},
        {"BuildEvolutionFrame",
         [] {
             // A player without a building of base kind 8 gets no window here. The entries for
             // kinds 3 and 4 make no such check and need those buildings to exist.
             if (Building* tower = building(8)) BuildEvolutionFrame::Instance()->Show(tower);
         }},
        {"BuildUpgradeAddTimeFrame",
         [] {
             building(4)->SetWorkTime(7000);
             BuildUpgradeAddTimeFrame::Instance()->ShowBuilding(building(4));
         }},
        {"BuildUpgradeFrame",
         [] { BuildUpgradeFrame::Instance()->Show(building(3), BuildUpgradeFrame::Upgrade); }},
        {"EventHelpFrame", [] { EventHelpFrame::Instance()->Show(nullptr, EventHelpRacing); }},
        {"ExitFrame", [] { ExitFrame::Instance()->Show(AskQuitGame); }},
        {"NormalHelpFrame", [] { NormalHelpFrame::Instance()->Show(nullptr, HelpRecruit); }},
        {"PaySignAlertFrame",
         [] {
             PaySignAlertFrame::Instance()->Show(3, 20, {{RewardItem, 16, 2}, {RewardMoney, 0, 5'000}});
         }},
        {"PayAlertFrame", [] { PayAlertFrame::Instance()->DoPay(PayCredits, 40, PayHeroPlace, {}); }},
        {"PayItemAlertFrame", [] { PayItemAlertFrame::Instance()->DoPay(PayItemFromShop, nullptr); }},
        {"PayWithItemFrame",
         [] {
             PayWithItemFrame::Instance()->DoPay(PayWithItemBuild, {16, 3, 61, 0, 0});
         }},
        {"ResTipInfoPopFrame", [] { ResTipInfoPopFrame::Instance()->Show(AskQuitGame); }},
        {"SceneSkinAlertFrame", [] { SceneSkinAlertFrame::Instance()->Show(7); }},
        {"TipInfoPopFrame",
         [] {
             TipInfoPopFrame::Instance()->Show(TipTitleAndText, GetTextInfo(TextFair),
                                               GetTextInfo(TextFairOpens), GameFrame::Instance());
         }},
        {"AppPromotionFrame",
         [] {
             // Screens::show is given only a name, so the picture is put into the shared feed
             // before the call.
             InfoFeeds::Instance()->promotion.picture = "ui/res/League/map.png";
             Screens::show("AppPromotionFrame");
         }},
        {"TipPopFrame",
         [] { TipPopFrame::Instance()->Show(GetTextInfo(TextFair), GetTextInfo(TextFairOpens)); }},
        // Only the partner's edition loads this table by itself.
        {"VipFrame",
         [] {
             VipLevels::get().load(Row(Tinyxml_loader::LoadTiXmlCodument("qz_data/Vip_Level.xml")));
             Screens::show("VipFrame");
         }},
    };
}

// A window's name may occur more than once, as ShopFrame does with four pages. Only the window and
// page names together identify an entry, so a container keyed by window alone would lose some.
Pages townPages() {
    return {
        {"TrainingFrame", {"lesson", [] { TrainingFrame::Instance()->ShowSoldierInfo(1); }}},
        {"BarracksFrame", {"about", [] { BarracksFrame::Instance()->ShowSoldier(1); }}},
        {"CashRewardFrame", {"missed", [] { guide::press("CashRewardFrame", "CanvasTab_5")(); }}},
        {"GiftBagFrame",
         {"week",
          [] {
              // guide::press only returns an action, and the last pair of parentheses runs it.
              // Without them the lambda would press nothing.
              guide::press(guide::row("GiftBagFrame", "CanvasMain.CanvasLeft.GiftListBox", "ItemCanvas",
                                      GiftWeekly))();
          }}},
        {"GiftBagFrame",
         {"several",
          [] {
              guide::press(guide::row("GiftBagFrame", "CanvasMain.CanvasLeft.GiftListBox", "ItemCanvas",
                                      GiftLocked))();
          }}},
        {"MyConsortiaFrame",
         {"banners",
          [] {
              guide::press("MyConsortiaFrame", "CanvasTab_3")();
              // This control lies under CanvsCreate and is pressed after the tab, so the order of
              // the two lines matters.
              guide::press("MyConsortiaFrame", "CanvsCreate.CanvsChoose")();
          }}},
        {"VipFrame",
         {"third", [] { guide::press(guide::row("VipFrame", "ListBoxVipBtn", "VipCanvs", 3))(); }}},
        {"PropRoomFrame",
         {"spell",
          [] {
              // The path goes on past the row to LvlUpImg, so the press is aimed at that control
              // inside the row.
              guide::press(guide::row("PropRoomFrame", "CanvasMain.CanvasMagic.ListBoxMagicInfo",
                                      "CanvasItem.LvlUpImg"))();
          }}},
        {"ShopFrame", {"sparks", [] { ShopFrame::Instance()->Show(ShopSparks); }}},
        {"ShopFrame", {"houses", [] { ShopFrame::Instance()->Show(ShopHouses); }}},
        {"ShopFrame", {"shields", [] { ShopFrame::Instance()->Show(ShopShields); }}},
        {"ShopFrame", {"stores", [] { ShopFrame::Instance()->Show(ShopStores); }}},
        {"NpcAlertFrame",
         {"done",
          [] {
              NpcAlertFrame::Instance()->Close();
              NpcAlertFrame::Instance()->Show(NpcAlertFrame::Receive,
                                              Player_Npc::Instance()->GetUsableGoblinWithEventForNode());
          }}},
        {"AnnounceFrame", {"maintenance", [] { announce(AnnounceMaintenance, GetTextInfo(TextFair)); }}},
        {"AnnounceFrame", {"update", [] { announce(AnnounceUpdate, GetTextInfo(TextFairOpens)); }}},
        {"AnnounceFrame",
         {"news",
          [] { announce(AnnounceBulletin, GetTextInfo(TextFair) + "\n\n" + GetTextInfo(TextFairOpens)); }}},
    };
}
