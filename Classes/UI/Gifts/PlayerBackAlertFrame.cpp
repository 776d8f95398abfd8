#include "Classes/UI/Gifts/PlayerBackAlertFrame.h"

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
const std::string Gift = "CanvasMain.CanvasContent.FirstCanvas";

struct {
    MSG_RESP_PUSHUSER_REWARD gift{};
    int64_t waitsFor = 0;  // the player for whom `gift` is; 0: none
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
    setText(Gift + ".Comment.Time", text(gift.text));
    std::vector<Goods> goods;
    for (const auto& item : Message::entries(gift.items, gift.itemCount))
        goods.push_back({item.type, item.id, item.count});
    showRewards(get<D_Canvas>(Gift + ".ItemsCanvas"), goods, this);
    centerRewards(get<D_Canvas>(Gift + ".ItemsCanvas"));
}

void InstallWelcomeBack() {
    javaEvents().pushUser = RequestPushUser;
    Messages::on<MSG_RESP_PUSHUSER_REWARD>([](auto& m) { welcomeBack = {m, ownId()}; });
    Notices::on(Notices::WelcomeBack, [] {
        if (const int64_t user = std::exchange(welcomeBack.waitsFor, 0); !user || user != ownId())
            return false;
        PlayerBackAlertFrame::Instance()->Show();
        return true;
    });
    Screens::add("PlayerBackAlertFrame", [] { return PlayerBackAlertFrame::Instance(); });
}
