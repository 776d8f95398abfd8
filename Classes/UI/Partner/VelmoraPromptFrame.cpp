/*
 * Asks the player whether a friend should also get a message in the partner's app, and sends it
 * after OK. `Show` stores the news, the friends and the callback; `_initData` picks the question
 * from the news, and `okClick` picks the friend's message from the same table, so the two match.
 */
#include "Classes/UI/Partner/VelmoraPromptFrame.h"

#include <utility>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

namespace {

constexpr int AboveOtherWindows = 101;
enum : uint32_t {
    TextRaceOver = 31342,
    TextAlsoThere = 37082,
    TextNo = 37083,
    TextYes = 37084,
    TextRaceAsked = 37085,
    TextAsksForRace = 37086,
    TextLikesTown = 37204,
    TextTownIsLiked = 37205,
    TextHasRaced = 37252
};

struct Notification {
    const char* picture;
    uint32_t question, message;  // the texts for the player and for his friend
};
// `HasRaces` leaves the switch and shares the last return with values that have no case, so there
// is a result for any flag.
Notification notificationFor(MSG_REQUEST_NOTIFYFRIEND::Flag news) {
    using News = MSG_REQUEST_NOTIFYFRIEND;
    switch (news) {
        case News::Likes: return {"ui/res/velmora/like.png", TextLikesTown, TextTownIsLiked};
        case News::AsksForRaces: return {"ui/res/velmora/give_race_num.png", TextRaceAsked, TextAsksForRace};
        case News::HasRaces: break;
    }
    return {"ui/res/velmora/give_race_num.png", TextRaceOver, TextHasRaced};
}

}  // namespace

// The fields are set before `FormBase::Show` because `_initData` reads `m_news`. A callback left
// over from a cancelled prompt is replaced here without being called.
void VelmoraPromptFrame::Show(MSG_REQUEST_NOTIFYFRIEND::Flag news, std::vector<int64_t> friends,
                              std::function<void()> completed) {
    m_news = news;
    m_friends = std::move(friends);
    m_completed = std::move(completed);
    FormBase::Show();
}

void VelmoraPromptFrame::_initUI() {
    FormBase::_initUI();
    layout()->ZOrder(AboveOtherWindows);
    onClick("OKCanvs", [this] { okClick(); });
    onClick("CancelCanvs", [this] { Close(true); });
}

void VelmoraPromptFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(Texts::OneMoment));
    setText("OKCanvs.Txt", TextYes);
    setText("CancelCanvs.Txt", TextNo);
    setText("NotifyCanvs.MsgLabel", TextAlsoThere);
}

void VelmoraPromptFrame::_initData() {
    FormBase::_initData();
    const Notification notification = notificationFor(m_news);
    setPicture("MsgCanvs.MsgIcon", notification.picture);
    setText("MsgCanvs.MsgLabel", notification.question);
    setPicture("NotifyCanvs.KXImg",
               partnerApp() == PartnerApp::Chat ? "ui/res/velmora/zq.png" : "ui/res/velmora/kx.png");
}

void VelmoraPromptFrame::okClick() {
    // After the first tap has closed the window, a second one sends nothing.
    if (!IsShow()) return;
    const Notification notification = notificationFor(m_news);
    // With an empty list no message goes out, but the callback below still runs.
    if (!m_friends.empty())
        RequestNotifyFriendRacingTime(m_friends.front(), GetTextInfo(Texts::GameName),
                                      engine::formatText(GetTextInfo(notification.message), ownName()),
                                      m_news);
    Close();
    // The callback is taken out of `m_completed` before it runs, so it can call `Show` again and
    // the new callback isn't lost.
    if (const auto completed = std::exchange(m_completed, {})) completed();
}
