/*
 * Makes a card from the battle on the screen and hands it to the partner's apps. `Show` stores the
 * words, stars and opener, `_initData` draws the card from them, and a tap saves the card as a
 * picture before calling the platform. Results come back separately: they pile up in the current
 * `IVelmoraShare` until `ShareCompleted` passes them on together.
 */
#include "Classes/UI/Partner/VelmoraShareFrame.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Racing/RacingFriends.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "engine/render/RenderTexture.h"
#include "engine/scene/Director.h"

using namespace engine;

namespace {

// ZQ is the partner's chat app, KX his messenger.
constexpr const char* buttons[] = {"ZQCanvs.ShareCanvs", "ZQCanvs.FlauntCanvs", "KXCanvs.ShareCanvs",
                                   "KXCanvs.FlauntCanvs"};

// One receiver serves the whole program, and the last object to call `receive` holds the place.
// The pointer doesn't own it.
IVelmoraShare* receiver = nullptr;

}  // namespace

IVelmoraShare* IVelmoraShare::current() { return receiver; }
void IVelmoraShare::receive() { receiver = this; }
// Without this, `current` would return a destroyed object. The comparison protects a receiver that
// has taken over since.
IVelmoraShare::~IVelmoraShare() {
    if (receiver == this) receiver = nullptr;
}

void IVelmoraShare::ShareCompleted() {
    // The results are moved out before they are handled, so each is handled once, and one added
    // meanwhile waits for the next call.
    const std::vector<uint8_t> results = std::exchange(m_results, {});
    if (!results.empty()) DoShareCompleted(results);
}

// The fields must be set before `FormBase::Show`, since `_initData` and `_screenshot` read them.
void VelmoraShareFrame::Show(const std::string& words, int stars, BaseFrame* opener) {
    m_words = words;
    m_stars = stars;
    m_opener = opener;
    FormBase::Show();
}

void VelmoraShareFrame::_initUI() {
    FormBase::_initUI();
    receive();
    onClick("CanvsMain.CloseImg", [this] { Close(true); });
    // `button` points to a string literal, so the handler can keep the pointer after the loop.
    for (const char* button : buttons)
        onClick(std::string("CanvsMain.") + button, [this, button] { share(button); });
}

void VelmoraShareFrame::_initData() {
    FormBase::_initData();
    _screenshot();
    setPicture("CanvsMain.FrameCanvs.TextImg", formatText("ui/res/velmora/share_text_%d.png", m_stars));
    setText("CanvsMain.FrameCanvs.NameLabel", ownName());
    // Without a partner's app both conditions hold, and both groups of buttons are shown.
    show("CanvsMain.ZQCanvs", partnerApp() != PartnerApp::Messenger);
    show("CanvsMain.KXCanvs", partnerApp() != PartnerApp::Chat);
    ReSetShareAll();
}

void VelmoraShareFrame::ReSetShareAll() {
    IVelmoraShare::ReSetShareAll();
    for (const char* button : buttons) enable(std::string("CanvsMain.") + button);
}

// Draws the screen behind this window as the card's picture.
void VelmoraShareFrame::_screenshot() {
    const Size screen = D_UI::Instance()->GetScreenSize();
    Node* scene = Director::scene();
    auto* picture = get("CanvsMain.FrameCanvs.ImgScreenShot");
    // The old picture goes first, so if no new one can be made, the card stays empty instead of
    // showing an earlier battle.
    picture->removeChildren();
    RenderTexture* shot = scene ? RenderTexture::create(int(screen.width), int(screen.height)) : nullptr;
    if (!shot) return;
    std::vector<D_Control*> covers;
    for (const D_Frame* frame : {layout(), ShadeFrame::Instance()->layout()})
        if (frame) covers.push_back(frame->GetRoot());
    D_Control* exits = m_opener ? m_opener->get("VelmoraCanvs") : nullptr;
    // Every cover is made visible again after the drawing, so exits that were hidden before must
    // not join the list, or they would appear.
    if (exits && exits->isVisible()) covers.push_back(exits);
    for (D_Control* cover : covers) cover->setVisible(false);
    shot->clear(0, 0, 0, 1);
    shot->draw(scene);
    for (D_Control* cover : covers) cover->setVisible(true);
    const Size room = picture->getContentSize();
    // The smaller ratio fits the whole screen in without distortion. A 1000 x 500 screen in a 400
    // x 300 room gets min(0.4, 0.6) = 0.4, which makes it 400 x 200, centred.
    shot->setScale(std::min(room.width / screen.width, room.height / screen.height));
    shot->setPosition(room.width / 2, room.height / 2);
    picture->addChild(shot);
}

// Saves the card to the file that the platform shares.
void VelmoraShareFrame::saveCard() {
    constexpr float cardScale = 0.55f;  // so that the saved card has the same size on every screen
    auto* card = get("CanvsMain.FrameCanvs");
    const Point place = card->getPosition(), anchor = card->getAnchor();
    // Dividing takes the interface's scale out again. A card 400 wide at scale 1 gives 400 * 0.55
    // = 220 pixels; at scale 2 it is 800 wide, and 800 * 0.275 gives 220 too.
    const float scale = cardScale / uiScaled(1);
    const Size size = card->getContentSize();
    RenderTexture* canvas = RenderTexture::create(int(size.width * scale), int(size.height * scale));
    if (!canvas) return;
    // The card has to start at the canvas's origin to fill it. Afterwards place and anchor are
    // restored, but the scale is set to 1, so the card must normally have that scale.
    card->setAnchor({});
    card->setPosition(0, 0);
    card->setScale(scale);
    canvas->clear(0, 0, 0, 1);
    canvas->draw(card);
    card->setScale(1);
    card->setPosition(place.x, place.y);
    card->setAnchor(anchor);
    canvas->saveJpg(writablePath() + "screenshot.jpg");
}

void VelmoraShareFrame::share(const std::string& button) {
    // The card must be saved before the calls that share a photo. The chat branch at the end
    // passes the title and `m_words` instead.
    saveCard();
    RequesCompleteActiveTask(TaskToShare);
    PlatformImpl* platform = PlatformImpl::getInstance();
    // The path holds both choices: its start names the app, its end the way of sharing.
    // "KXCanvs.FlauntCanvs" leads to `KXShareWithPhoto` with `Flaunt`, and its button stays
    // disabled until `ReSetShareAll`.
    const bool flaunts = button.ends_with("FlauntCanvs");
    if (flaunts) enable("CanvsMain." + button, false);
    if (button.starts_with("KX"))
        platform->KXShareWithPhoto(flaunts ? ShareKind::Flaunt : ShareKind::InMessenger);
    else if (flaunts)
        platform->TumlixShareWithPhoto(ShareKind::Flaunt);
    else
        platform->TumlixShare(ShareKind::InChat, GetTextInfo(Texts::GameName), m_words);
}
