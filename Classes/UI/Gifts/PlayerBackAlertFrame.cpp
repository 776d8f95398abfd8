#include "Classes/UI/Gifts/PlayerBackAlertFrame.h"

#include <utility>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/GiftRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/JavaEvents.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {
const std::string GiftCanvas = "CanvasMain.CanvasContent.FirstCanvas";

// The gift that was sent last. It waits until the window can open.
struct {
    MSG_RESP_PUSHUSER_REWARD gift{};
    // Id of the player who gets the gift; 0: there is no gift, or the window has already opened.
    int64_t waitsFor = 0;
} welcomeBack;

// `user` comes from the notification that has opened the game.
void RequestPushUser(int64_t user) {
    auto m = request<MSG_REQUEST_PUSHUSER>();
    m.user = user;
    sendOnce(m);
}

}  // namespace

void PlayerBackAlertFrame::_initUI() {
    FormBase::_initUI();
    onClick("Btn", [this] { Close(true); });
}

void PlayerBackAlertFrame::_setText() {
    FormBase::_setText();
    setText("Btn.Label", Texts::Ok);
}

void PlayerBackAlertFrame::_initData() {
    FormBase::_initData();
    const MSG_RESP_PUSHUSER_REWARD& gift = welcomeBack.gift;
    SetTitle(text(gift.title));
    setText(GiftCanvas + ".Comment.Time", text(gift.text));
    std::vector<Goods> goods;
    for (const auto& item : Message::entries(gift.items, gift.itemCount))
        goods.push_back({item.type, item.id, item.count});
    auto* cells = get<D_Canvas>(GiftCanvas + ".ItemsCanvas");
    showRewards(cells, goods, this);
    centerRewards(cells);
}

void InstallWelcomeBack() {
    javaEvents().pushUser = RequestPushUser;
    Messages::on<MSG_RESP_PUSHUSER_REWARD>([](auto& m) { welcomeBack = {.gift = m, .waitsFor = ownId()}; });
    Notices::on(Notices::WelcomeBack, [] {
        const int64_t user = std::exchange(welcomeBack.waitsFor, 0);
        if (!user || user != ownId()) return false;
        PlayerBackAlertFrame::Instance()->Show();
        return true;
    });
    Screens::add("PlayerBackAlertFrame", [] { return PlayerBackAlertFrame::Instance(); });
}
