/*
 * Shows one page of a ranking of friends and lets the player act on the people in it. Sliding in
 * or turning a page just sends a request; the rows are built when the answer reaches
 * `AppendItemVelmoraFriend`, which keeps it in `m_page`. Row `i` stands for `m_page.friends[i]`,
 * and taps, new pictures and the buttons for asking rely on that pairing, so rows and `m_page`
 * must change together. Who was already asked, and whether gifts are refused, is kept in
 * `racingFriends` and not in the panel.
 */
#include "Classes/UI/Partner/SocialFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/Faces.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Partner/VelmoraPromptFrame.h"
#include "Classes/UI/Partner/VelmoraShareFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextFriends = 991935,
    TextChatFriends = 31352,
    TextMessengerFriends = 31353,
    TextAsked = 37045,
    TextInvite = 37047,
    TextCome = 37052,
    TextNeedsChatApp = 37079,
    TextNeedsMessenger = 37080,
    TextChallenge = 60327
};

const std::string Page = "Panel.CanvasMain.CanvasPage1.";

uint32_t titleFor(PartnerApp app) {
    switch (app) {
        case PartnerApp::Messenger: return TextMessengerFriends;
        case PartnerApp::Chat: return TextChatFriends;
        case PartnerApp::None: break;
    }
    // Without a partner's app, the tab gets the general title.
    return TextFriends;
}

// The ranking can contain the player himself, and his row gets other buttons and no menu.
bool isOwn(int64_t userId) { return userId == GetMainPlayer()->GetUserId(); }

// The icon of the partner's app beside a friend's picture.
const char* appIcon(bool isVip) {
    // The chat app has one icon for all friends. In the other cases, also without an app, the icon
    // depends on the VIP flag.
    if (partnerApp() == PartnerApp::Chat) return "ui/res/velmora/zq1.png";
    return isVip ? "ui/res/velmora/kx_vip1.png" : "ui/res/velmora/kx1.png";
}

}  // namespace

void SocialFrame::_initUI() {
    EdgePanel::_initUI();
    find(m_list, Page + "SocialList");
    m_menu.attach(this, Page + "CanvasMenu");
    onClick(Page + "CanvasMenu.CanvasPrivateChat", [this] { m_menu.hide(); });
    onClick("Panel.CanvasMain.CanvasTab.CanvasTab_1", [this] {
        m_menu.hide();
        turn(0);
    });
    onClick(Page + "SocialInfoCanvs.InviteCanvs", [this] {
        m_menu.hide();
        invite();
    });
    // The targets are worked out at the tap, from the `m_page` of that moment. On page 0 the
    // button for the previous page gives -1, and on the last page the next one gives `pages`;
    // `turn` ignores both, so no check is needed here.
    onClick(Page + "PageCanvs.FristCanvs", [this] { turn(0); });
    onClick(Page + "PageCanvs.PreCanvs", [this] { turn(m_page.page - 1); });
    onClick(Page + "PageCanvs.NextCanvs", [this] { turn(m_page.page + 1); });
    onClick(Page + "PageCanvs.LastCanvs", [this] { turn(m_page.pages - 1); });
}

void SocialFrame::_setText() {
    EdgePanel::_setText();
    setText("Panel.CanvasMain.CanvasTab.CanvasTab_1.Label", titleFor(partnerApp()));
    setText(Page + "SocialInfoCanvs.AskCanvs.TxtLabel", TextAsked);
    setText(Page + "SocialInfoCanvs.InviteCanvs.Label", TextInvite);
    setText(Page + "CanvasMenu.CanvasPrivateChat.Label", Texts::Talk);
}

// With the list emptied first, `showAsked` finds no rows and just sets the counter.
void SocialFrame::_initData() {
    EdgePanel::_initData();
    m_menu.hide();
    m_list->RemoveAll();
    showAsked();
}

// When the panel is already expanded, `||` skips the name check, so such a tap can't bring up the
// question for a name.
void SocialFrame::tipClick() {
    // Only a player with a name can open the panel. If he has none, `CheckName` asks for it.
    if (IsExpanded() || GetMainPlayer()->CheckName()) EdgePanel::tipClick();
}

// Sliding out just hides the menu. Sliding in starts again at page 0, whatever page was shown
// before, and the list stays empty until the answer arrives, so that old ranks aren't taken for
// new ones.
void SocialFrame::slides(bool in) {
    m_menu.hide();
    if (!in) return;
    RequesCompleteActiveTask(TaskToOpenPartnerPanel);
    m_list->RemoveAll();
    RequestVelmoraFriendRank(0);
}

void SocialFrame::turn(int page) {
    // The first page can be requested even before the number of pages is known.
    const bool exists = page == 0 || (page > 0 && page < m_page.pages);
    // The range has to be checked before the cast, which would turn -1 into 255. `m_page.page`
    // doesn't change here but with the answer, so two quick taps on the next page request the same
    // page twice.
    if (exists) RequestVelmoraFriendRank(uint8_t(page));
}

// --- The page

void SocialFrame::AppendItemVelmoraFriend(const MSG_RESP_FRIENDRANK& page) {
    // `SetRefuseGiftFlag` passes `m_page` itself to draw the page again, so this can be a
    // self-assignment.
    m_page = page;
    if (!layout()) return;
    setText(Page + "SocialInfoCanvs.SelfRankCanvs.RankLabel", std::to_string(page.ownRank));
    // Pages count from 0 but are shown from 1: page 0 of 5 reads "1/5".
    setText(Page + "PageCanvs.PageLabelRank", formatText("%d/%d", page.page + 1, page.pages));
    m_list->Build(int(Message::entries(m_page.friends, m_page.count).size()));
    for (int i = 0; i < m_list->Count(); ++i) fill(m_list->Data(i)->Find<D_Canvas>("ItemCanvs"), i);
    // `fill` doesn't decide whether a friend can be asked, so this has to follow once the rows
    // exist.
    showAsked();
}

void SocialFrame::fill(D_Canvas* row, int index) {
    const Friend& person = m_page.friends[index];
    const bool own = isOwn(person.userId);
    row->SetText("NameLabel", own ? GetMainPlayer()->GetName() : text(person.name));
    // Both groups of buttons are set for every row, one shown and the other hidden, so the result
    // doesn't depend on what the row showed before.
    for (const char* button : {"SendCanvs", "ViewCanvs", "PKCanvs", "BkgImgCanvs"}) row->Show(button, !own);
    for (const char* button : {"RefuseCanvs", "BkgImgCanvs_My"}) row->Show(button, own);
    if (own)
        row->SetPicture("RefuseCanvs.BkImg", racingFriends->refusesGifts ? "ui/res/social/btn_send_off.png"
                                                                         : "ui/res/social/btn_send_on.png");
    const uint8_t platform = m_page.platforms[index];
    // Numbers outside the range from `FirstAndroid` to `LastIos` hide the icon. Within it, those
    // up to `LastAndroid` get the Android picture and the rest the iOS one.
    row->Show("Platform", platform >= m_page.FirstAndroid && platform <= m_page.LastIos);
    row->SetPicture("Platform",
                    platform <= m_page.LastAndroid ? "ui/res/velmora/android.png" : "ui/res/velmora/ios.png");
    fillFace(row, person);
    row->SetText("PowerCanvas.LabelNum", std::to_string(person.battlePower));
    // `std::size` gives the places on a full page, not the friends on this one, so a short last
    // page still counts right. With ten places, index 3 on page 2 gets rank 2 * 10 + 3 + 1 = 24.
    const int before = m_page.page * int(std::size(m_page.friends));  // friends on the pages before
    row->SetText("TopLabel", std::to_string(before + index + 1));
    row->SetText("PKCanvs.Label", TextChallenge);
    row->SetText("ViewCanvs.Label", Texts::Visit);
    // These handlers keep the index and look the friend up in `m_page` at the tap, so they need
    // the page from which the row was filled.
    onTap(row->Find("SendCanvs"), this, [this, index] { ask(m_page.friends[index]); });
    onTap(row->Find("PKCanvs"), this, [this, index] { race(m_page.friends[index]); });
    onTap(row->Find("RefuseCanvs"), this, [this] { refuseClick(); });
    onTap(row->Find("ViewCanvs"), this,
          [this, index] { GetMainPlayer()->VisitPlayer(m_page.friends[index].userId, EntrancePartner); });
    // The handler keeps a copy of the user id. A tap on the player's own picture, or on that of an
    // entry with a negative id, opens no menu.
    onTap(row->Find("FaceCanvs"), this, [this, row, user = person.userId] {
        if (!isOwn(user) && user >= 0) openMenu(row);
    });
}

// A picture that isn't known yet is requested, and the default face fills its place until
// `ReflashVelmoraFriendFace` puts in the real one.
void SocialFrame::fillFace(D_Canvas* row, const Friend& person) {
    const std::string face = RacingFriends::faceOf(person.userId);
    if (face.empty()) racingFriends->GetVelmoraFriendInfo(person.userId);
    row->SetPicture("FaceCanvs.FaceImg", face.empty() ? defaultFace(person.userId) : face);
    row->SetPicture("FaceCanvs.FaceTypeImg", appIcon(person.vip));
}

// The picture may arrive after the player has turned the page. Rows are therefore matched by user
// id, and if the friend isn't on the current page, nothing changes.
void SocialFrame::ReflashVelmoraFriendFace(int64_t userId) {
    if (!IsShow()) return;
    const std::string face = RacingFriends::faceOf(userId);
    for (int i = 0; i < m_list->Count(); ++i)
        if (m_page.friends[i].userId == userId && !face.empty())
            m_list->Data(i)->SetPicture("ItemCanvs.FaceCanvs.FaceImg", face);
}

void SocialFrame::showAsked() {
    const auto& asked = racingFriends->asked;
    setText(Page + "SocialInfoCanvs.AskCanvs.NumLabel",
            formatText("%d/%d", int(asked.size()), int(RacingFriends::MostAsked)));
    // Once `MostAsked` friends were asked, the button is disabled in every row, also for friends
    // who weren't asked. Below that limit it is disabled just for those in `asked`.
    const bool canAsk = asked.size() < RacingFriends::MostAsked;
    for (int i = 0; i < m_list->Count(); ++i)
        m_list->Data(i)->Enable("ItemCanvs.SendCanvs", canAsk && !asked.contains(m_page.friends[i].userId));
}

// --- Actions for a friend

void SocialFrame::ask(const Friend& person) {
    RequestBlagRacingNum(person.userId, person.value);
    // The friend is marked without waiting for the server's answer, so `showAsked` disables his
    // button at once and a second tap can't send the request again.
    racingFriends->asked.insert(person.userId);
    showAsked();
    // The races have been requested by now. The prompt is about an extra message in the partner's
    // app, so cancelling it takes nothing back.
    VelmoraPromptFrame::Instance()->Show(MSG_REQUEST_NOTIFYFRIEND::AsksForRaces, {person.userId});
}

// A race needs the player's own racing building. Without one, no request is sent, and a message
// tells why the house is missing.
void SocialFrame::race(const Friend& person) {
    if (GetMainPlayer()->GetRacingBuilding()) return RequestFriendRacingInfo(person.userId);
    say(whyNoHouse(Houses::ContestGreen));
}

// Accepting again takes effect at once. To refuse, the panel folds and makes room for the
// question; this method itself leaves the flag unchanged in that case.
void SocialFrame::refuseClick() {
    if (racingFriends->refusesGifts) return SetRefuseGiftFlag(false);
    Fold();
    ExitFrame::Instance()->Show(AskRefuseGifts);
}

// The flag changes here without waiting for an answer. The picture on the player's own row depends
// on it, so the stored page is drawn again, without a new request.
void SocialFrame::SetRefuseGiftFlag(bool refuse) {
    RequestRefuseGiftFlag(refuse);
    racingFriends->refusesGifts = refuse;
    if (layout()) AppendItemVelmoraFriend(m_page);
}

void SocialFrame::openMenu(D_Canvas* row) { m_menu.showBelow(row->Find("FaceCanvs")); }

// Does nothing without a partner's app. If the app isn't installed, the player gets an alert that
// names what he needs, and nothing is shared.
void SocialFrame::invite() {
    PlatformImpl* platform = PlatformImpl::getInstance();
    const std::string title = GetTextInfo(Texts::GameName), words = GetTextInfo(TextCome);
    const auto askToInstall = [](uint32_t text) {
        AlertFrame::Instance()->Show(AlertNotInstalled);
        AlertFrame::Instance()->SetTip(GetTextInfo(text));
    };
    switch (partnerApp()) {
        case PartnerApp::None: return;
        case PartnerApp::Messenger:
            if (!platform->IsInstallKX()) return askToInstall(TextNeedsMessenger);
            platform->KXShare(ShareKind::InMessenger, title, words);
            return;
        case PartnerApp::Chat:
            if (!platform->IsInstallTumlix()) return askToInstall(TextNeedsChatApp);
            platform->TumlixShare(ShareKind::InChat, title, words);
            return;
    }
}
