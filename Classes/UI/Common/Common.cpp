// Installs the pop-ups that many features use: alerts, toasts, tips and help.
#include <algorithm>
#include <functional>

#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShopConfig.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Net/Changes.h"
#include "Classes/Net/Message.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/PlayerMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Common/InfoFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/MsgInfoFrame.h"
#include "Classes/UI/Common/PlayerMoneyFrame.h"
#include "Classes/UI/Common/PlayerResInfoPopFrame.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/Widgets/D_ResImage.h"
#include "Classes/Widgets/LastTap.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextConnectionIsLost = 551,
    TextServerDoesntAnswerTry = 554,
    TextTakeDecorationDown = 9622,
    TextTakeDown = 31224,
    TextTooFewKeepsakes = 34970,
    TextTimeIsUp = 40072,
    TextTasksTakenDown = 40091,
    TextGiveKeepsakes = 40155
};

template <class T>
void addScreen(const char* name) {
    Screens::add(name, [] { return T::Instance(); });
}

// --- Messages

void RespGmBulletin(const MSG_CHARGESERVER_GMBULLETIN& message) {
    constexpr int passes = 2;
    MsgInfoFrame::Instance()->ShowBulletin(text(message.text), passes);
}

void RespAmazonRewardMoment(const MSG_REWARD_MOMENT& message) {
    AlertFrame::Instance()->Show(AlertGiftArrived, {}, nullptr, text(message.address));
    if (StepManager::Instance()->IsRunning()) StepManager::Instance()->Pause();
}

// --- Alerts

// Sets what the two buttons of a dialog about free sparks open.
void onButtons(int alert, const std::function<void()>& freeGems, const std::function<void()>& otherOffer) {
    Alerts::ok(alert, [=](const AlertArgs& a) {
        if (a.button == AlertButton::FreeGems)
            freeGems();
        else
            otherOffer();
    });
}

void installOffers() {
    static PlatformImpl& device = *PlatformImpl::getInstance();
    const auto openWall = [] {
        constexpr int wall = 0;
        device.TapjoyLink(ownId(), wall);
    };
    onButtons(AlertOffers, openWall, [] { device.TapjoyOffer(ownId()); });
    onButtons(AlertOffersInShop, openWall, [] { device.TapcashOffer(ownId()); });
    onButtons(
        AlertOffersForRefresh, [] { device.SupersonicOffer(ownId()); }, openWall);
}

void installAlerts() {
    Alerts::shown(AlertConnectionLost, [](const AlertArgs&) {
        StepManager::Instance()->ResetAll();
        playerContacts->SaveChatList();
    });
    Alerts::ok(AlertNoSparks, [](const AlertArgs&) { Screens::show("ShopFrame", {.tab = ShopSparks}); });
    Alerts::text(AlertNoAnswer, [](const AlertArgs& a) {
        return a.size() ? formatText(GetTextInfo(TextServerDoesntAnswerTry), a[0])
                        : GetTextInfo(TextConnectionIsLost);
    });
    Alerts::ok(AlertNoHeroPlace, [](const AlertArgs& a) {
        if (!a.caller) Screens::show("HeroFrame");
        return true;
    });
    Alerts::ok(AlertGoToTraining, [](const AlertArgs&) { Screens::show("TrainingFrame"); });
    Alerts::ok(AlertContestClosed, [](const AlertArgs&) { Screens::showAgain("RacingFrame"); });
    Alerts::text(AlertRemoveBuilding, [](int /*building*/, int kind) {
        // Kinds of buildings. The shipped tables have neither.
        constexpr int decorations[] = {164, 165};
        return GetTextInfo(std::ranges::count(decorations, kind) ? TextTakeDecorationDown : TextTakeDown);
    });
    Alerts::text(AlertDonateToTask, [](int /*task*/, int64_t amount, uint32_t text) {
        return formatText(GetTextInfo(text), amount);
    });
    Alerts::text(AlertTasksGone,
                 [](bool takenDown) { return GetTextInfo(takenDown ? TextTasksTakenDown : TextTimeIsUp); });
    Alerts::ok(AlertGiftArrived,
               [](const AlertArgs& a) { PlatformImpl::getInstance()->OpenGrowserSkip(a.text); });
    Alerts::ok(AlertNoPreference, [](const AlertArgs&) { Screens::show("HeroFrame_Preference"); });
    Alerts::text(AlertTooFewKeepsakes, [](const AlertArgs&) {
        return formatText(GetTextInfo(TextTooFewKeepsakes), GetMainPlayer()->GetHeroClip());
    });
    Alerts::text(AlertGiveKeepsakes, [](int /*task*/, int64_t missing) {
        return formatText(GetTextInfo(TextGiveKeepsakes), missing, GetMainPlayer()->GetHeroClip());
    });
    ScrollingNotices::checked.listen([] { MsgInfoFrame::Instance()->ReFlashBulletin(); });
    installOffers();
}

// Stores the latest value of a resource, by the id under which it is explained.
void recordResource(int type) {
    Player* player = GetMainPlayer();
    auto record = [](int resource, int64_t value) {
        PlayerResInfoPopFrame::Instance()->SetResTempByType(resource, int(value));
    };
    switch (type) {
        case MoneyChanged: return record(Resource::Coins, player->GetMoney());
        case CrystalChanged: return record(Resource::Dew, player->GetCrystal());
        case HonorChanged: return record(Resource::Ribbons, player->GetHonorPoint());
        case MeritChanged: return record(Resource::Thanks, player->GetMeritWealth());
        case BlueEssenceChanged: return record(Resource::BlueInk, player->GetBlueEssence());
        case RedEssenceChanged: return record(Resource::RedInk, player->GetRedEssence());
        case ScoreChanged: return record(Resource::Receipts, player->GetConsumptiveScore());
        default: return;
    }
}

}  // namespace

void InstallCommonScreens() {
    addScreen<ShadeFrame>("ShadeFrame");
    addScreen<AlertFrame>("AlertFrame");
    addScreen<ExitFrame>("ExitFrame");
    addScreen<MsgInfoFrame>("MsgInfoFrame");
    addScreen<TipInfoPopFrame>("TipInfoPopFrame");
    addScreen<TipPopFrame>("TipPopFrame");
    addScreen<ResTipInfoPopFrame>("ResTipInfoPopFrame");
    addScreen<InfoFrame>("InfoFrame");
    addScreen<InfoHelpFrame>("InfoHelpFrame");
    addScreen<NormalHelpFrame>("NormalHelpFrame");
    addScreen<EventHelpFrame>("EventHelpFrame");
    addScreen<PlayerMoneyFrame>("PlayerMoneyFrame");

    g_playClick = [](int sound) { AudioManager::Instance()->PlayEffect(uint16_t(sound)); };
    LastTap::lastRequest = [] { return g_changes; };
    LastTap::isUnanswered = isUnanswered;
    g_explainResource = [](int resource) {
        BaseFrame* asking = FrameManager::Instance()->GetCurFrame();
        if (asking) asking->SetPopFrame(ResTipInfoPopFrame::Instance());
        ResTipInfoPopFrame::Instance()->Show(resource);
    };
    // Opens the messages again with the letters of the new language, and stops news in the old one.
    GameLogic::languageChanged.listen([] {
        MsgInfoFrame::Instance()->StopBulletin();
        MsgInfoFrame::Instance()->Close();
        MsgInfoFrame::Instance()->Show();
    });
    PlayerHub::onValue(recordResource);
    PlayerNews::heroClipsChanged.listen([] {
        PlayerResInfoPopFrame::Instance()->SetResTempByType(Resource::Keepsakes,
                                                            GetMainPlayer()->GetHeroClip());
    });
    PlayerHub::on(PlayerHub::Clear::ResourcePopup, [] { PlayerResInfoPopFrame::Instance()->initResTemp(); });
    // Stops news for the previous player when another one logs in.
    PlayerHub::onClear([] {
        if (PlayerHub::isNewUser()) MsgInfoFrame::Instance()->StopBulletin();
    });
    Messages::on<MSG_CHARGESERVER_GMBULLETIN>(RespGmBulletin);
    Messages::on<MSG_REWARD_MOMENT>(RespAmazonRewardMoment);
    installAlerts();
}
