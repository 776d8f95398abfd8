#include "Classes/UI/Common/MsgInfoFrame.h"

#include <algorithm>
#include <string>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Notice/ScrollingNotices.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Base/MapCovers.h"
#include "Classes/UI/Base/ShadeFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {
constexpr int aboveEverything = 9999;  // Z order

constexpr float toastSeconds = 1, fadeSeconds = 1;
constexpr float passSeconds = 30;      // seconds in which the news cross the screen
constexpr float sizeInFights = 0.85f;  // scale of a toast's letters

// --- Distances, in units of layouts
// How much higher and wider than its text a toast is.
constexpr float toastMargin = 20, toastSides = 80;
constexpr float edge = 4;  // the gap to the edge of the screen
// Distances from the top of the screen: below a battle's clock, the player's stores, or a panel's tabs.
constexpr float belowClock = 76, belowStores = 82, belowTabs = 112;
// Distances from the side where reading begins: beside the town's shield, or beside the open chat.
constexpr float besideShield = 360, besideChat = 620;

// The front window; null if there is only a map.
BaseFrame* openWindow() {
    BaseFrame* front = FrameManager::Instance()->GetFrontFrame();
    return front && (front->IsShade() || front->IsPopFrame()) ? front : nullptr;
}

bool isLoadingShown() { return Screens::isShown("InterludeFrame") || Screens::isShown("LoadFrame"); }

bool isChatOpen() {
    auto* chat = dynamic_cast<SidePanel*>(Screens::get("ChatFrame"));
    return chat && chat->IsExpanded();
}

// The crest of a window that covers this place, or null. Tall windows reach the edge of the screen.
const D_Control* crestAt(const Rect& place) {
    for (const BaseFrame* frame : FrameManager::Instance()->GetShownFrames()) {
        const D_Frame* layout = frame->layout();  // visible until its closing animation ends
        const D_Control* crest = layout && layout->IsVisible() ? layout->GetControl("CrestImg") : nullptr;
        if (crest && crest->isVisibleInTree() && MapCovers::placeOf(*crest).intersects(place)) return crest;
    }
    return nullptr;
}
}  // namespace

void MsgInfoFrame::_initUI() {
    BaseFrame::_initUI();
    if (m_pFrame) m_pFrame->ZOrder(aboveEverything);
    find(m_toast, "MsgInfoCanvas2");
    find(m_text, "MsgInfoCanvas2.Label");
    find(m_back, "MsgInfoCanvas2.bgImg");
    find(m_oneLine, "MsgInfoCanvas2.LineHeight");
    find(m_bulletin, "BulletinCanvas");
    find(m_bulletinList, "BulletinCanvas.InfoListBox");
    m_bulletinText = m_bulletinList->Append()->Find<D_Label>("LabelBulletin");
    m_toast->setVisible(false);
    m_bulletin->setVisible(false);
    m_toastY = m_toast->getPositionY();
    m_fontSize = m_text->GetFontSize();
    m_bulletinY = m_bulletin->getPositionY();
}

// A notice that was running when the screen closed will be shown again.
void MsgInfoFrame::_initData() {
    if (!std::exchange(m_notice, std::nullopt)) return;
    m_playing = false;
    m_bulletinText->stopActions();
    m_bulletin->setVisible(false);
}

void MsgInfoFrame::_setText() {
    BaseFrame::_setText();
    m_oneLine->SetTextId(Texts::Ok);
}

// --- Toasts

void MsgInfoFrame::ShowMsg(const std::string& text) {
    if (!IsShow()) Show();
    _showMsg(text);
}

void MsgInfoFrame::ShowMsgWithTextID(uint32_t textId) { ShowMsg(GetTextInfo(textId)); }

void say(const std::string& text) { MsgInfoFrame::Instance()->ShowMsg(text); }
void say(uint32_t text) {
    if (text) say(GetTextInfo(text));
}

void MsgInfoFrame::_showMsg(const std::string& text) {
    _showMsgCompleted();
    if (text.empty()) return;
    m_toast->setVisible(true);
    const bool isInFight = isAboveBattle();
    for (D_Label* label : {m_text, m_oneLine})
        label->SetFontSize(m_fontSize * (isInFight ? sizeInFights : 1));
    m_text->SetText(text);
    const Size words = m_text->getFontContentSize();
    constexpr float tolerance = 0.1f;
    const bool isOneLine = words.height <= m_oneLine->getFontContentSize().height + tolerance;
    const auto readingSide = IsArial() ? AlignRight : AlignLeft;
    m_text->SetHorizontalAlignment(isOneLine ? AlignCenter : readingSide);

    // The panel behind the text is as wide as one line, or has its full width for several lines.
    const Size room = m_toast->getContentSize();
    Size back = room;
    if (isOneLine) back.width = std::min(words.width + uiScaled(toastSides), room.width);
    if (isInFight || words.height > room.height) back.height = words.height + uiScaled(toastMargin);
    m_back->setContentSize(back);
    m_back->setPosition((room.width - back.width) / 2, (room.height - back.height) / 2);
    m_toast->setPositionY(toastPlace(back.height));
    m_back->run(Sequence::create(
        {Delay::create(toastSeconds), Call::create(bind(this, &MsgInfoFrame::_showMsgMidCompleted))}));
}

bool MsgInfoFrame::isAboveBattle() {
    return gameState(gameState()).battle != BattleKind::None && !openWindow();
}

// The Y position of a toast: above a window, so that its rows and buttons stay free, or below one at the top
// of the screen; in a battle below the clock; over other maps somewhat above the middle.
float MsgInfoFrame::toastPlace(float height) const {
    const float half = m_toast->getContentSize().height / 2;  // it grows from its middle
    const auto screen = float(layout()->Height());
    if (isAboveBattle()) return screen - uiScaled(belowClock) - height / 2 - half;
    BaseFrame* window = openWindow();
    if (!window) return m_toastY;
    const D_Canvas* root = window->layout()->GetRoot();
    const float bottom = root->getPositionY(), top = bottom + root->getContentSize().height;
    const float needed = height + uiScaled(edge);
    if (top + needed > screen && bottom > needed) return bottom - height / 2 - half;
    return std::min(top + height / 2, screen - height / 2 - uiScaled(edge)) - half;
}

// If a battle begins while a toast is visible, moves the toast away from the names and the clock.
void MsgInfoFrame::LoadFrame() {
    if (m_toast->isVisible() && isAboveBattle())
        m_toast->setPositionY(toastPlace(m_back->getContentSize().height));
}

void MsgInfoFrame::_showMsgMidCompleted() {
    m_back->run(Sequence::create(
        {FadeOut::create(fadeSeconds), Call::create(bind(this, &MsgInfoFrame::_showMsgCompleted))}));
    m_text->StopFadeOut();
    m_text->FadeOut(fadeSeconds);
}

void MsgInfoFrame::_showMsgCompleted() {
    m_back->stopActions();
    m_back->setOpacity(255);
    m_text->StopFadeOut();
    m_text->setOpacity(255);
    m_toast->setVisible(false);
}

// --- The bulletin: news that run across the screen

// The caller's news, such as those of an operator, are shown at once. The notices of `ScrollingNotices` wait
// until they have ended.
void MsgInfoFrame::ShowBulletin(const std::string& text, int passes, int pauseSeconds) {
    if (!IsShow()) Show();
    m_notice.reset();  // a notice that is interrupted will be shown again
    m_bulletinText->stopActions();
    m_bulletin->stopActions();
    m_playing = !text.empty() && passes > 0;
    m_passes = m_playing ? passes : 0;
    m_pause = pauseSeconds;
    if (!m_playing) {
        m_bulletin->setVisible(false);
        return;
    }
    m_bulletinText->SetText(text);
    m_bulletinLight = isLoadingShown() ? 0 : 1;
    _bulletinPlay();
}

void MsgInfoFrame::StopBulletin() { ShowBulletin("", 0); }

void MsgInfoFrame::_bulletinPlay() {
    if (!m_playing) return;
    m_bulletinText->stopActions();
    if (m_passes <= 0) {
        m_playing = false;
        m_bulletin->setVisible(false);
        if (auto played = std::exchange(m_notice, std::nullopt)) scrollingNotices->NoticeInfoPlayEnd(*played);
        ReFlashBulletin();
        return;
    }
    --m_passes;
    m_bulletin->setVisible(true);
    m_bulletin->schedule(bind(this, &MsgInfoFrame::placeBulletin));
    placeBulletin(0);
    const float width = float(m_bulletinList->Width()), length = m_bulletinText->getFontContentSize().width;
    const float way = width + length;
    m_bulletinText->setPositionX(IsArial() ? -length : width);
    m_bulletinText->run(Sequence::create({MoveBy::create(passSeconds, {IsArial() ? way : -way, 0}),
                                          Call::create(bind(this, &MsgInfoFrame::_bulletinPlayCompleted))}));
}

void MsgInfoFrame::_bulletinPlayCompleted() {
    if (!m_playing) return;
    m_bulletin->setVisible(false);
    if (m_pause <= 0)
        _bulletinPlay();
    else
        m_bulletin->run(Sequence::create(
            {Delay::create(float(m_pause)), Call::create(bind(this, &MsgInfoFrame::_bulletinPlay))}));
}

bool MsgInfoFrame::isEndingShown() const {
    return m_ending && m_ending->isEntered() && m_ending->isVisibleInTree();
}

// Places the news at the top, where they cover least: below the player's stores or the clock of a battle, and
// above the title of a window.
void MsgInfoFrame::placeBulletin(float seconds) {
    // A loading screen hides the news: on the next map they may run at another height, and would jump.
    const bool isLoading = isLoadingShown();
    constexpr float loadingFades = 0.15f;  // seconds
    m_bulletinLight = std::clamp(m_bulletinLight + (isLoading ? -seconds : seconds) / loadingFades, 0.f, 1.f);
    // A question closes the window, but a picture of it stays behind the question. So the news stay where they
    // are, beside the crest in this picture.
    const bool isPlaced = seconds > 0;
    if (isLoading || (isPlaced && ShadeFrame::Instance()->showsPicture())) return fadeBulletin();

    const D_UI& ui = *D_UI::Instance();
    const float width = float(m_bulletin->Width()), screenWidth = float(layout()->Width());
    const auto fromTop = [this](float distance) {
        return float(layout()->Height()) - float(m_bulletin->Height()) - uiScaled(distance);
    };
    // `least`: the least distance from the side where reading begins.
    float y = m_bulletinY, least = 0;
    FrameManager& frames = *FrameManager::Instance();
    const bool isOverWindow =
        frames.IsShowPop() || frames.GetFrontFrame() || frames.isWindowClosing() || isEndingShown();
    const bool isWithoutStores = gameState() < StateMainCity || gameState() == StateTeamDefend;
    if (Screens::isPanelOpen() && !openWindow()) {
        y = fromTop(belowTabs);
        least = isChatOpen() ? besideChat : 0;
    } else if (isOverWindow || isWithoutStores) {
        y = fromTop(edge);
    } else if (gameState(gameState()).battle == BattleKind::None) {
        y = fromTop(belowStores);
        least = besideShield;
    }

    // `x`: the distance from the side where reading begins.
    const auto moveTo = [&](float x) { m_bulletin->setPosition(IsArial() ? screenWidth - width - x : x, y); };
    const auto cutOut = float(IsArial() ? ui.GetScreenOffsetR() : ui.GetScreenOffsetL());
    moveTo(std::max((screenWidth - width) / 2, uiScaled(least) + cutOut));
    if (const D_Control* crest = crestAt(MapCovers::placeOf(*m_bulletin)))
        moveTo(std::max((screenWidth - float(crest->Width())) / 2 - width, uiScaled(edge)));
    fadeBulletin();
    if (!m_playing) m_bulletin->unschedule(bind(this, &MsgInfoFrame::placeBulletin));
}

bool MsgInfoFrame::isUnderToast() const {
    const float middle = m_toast->getPositionY() + m_toast->getContentSize().height / 2;
    const float upper = middle + m_back->getContentSize().height / 2,
                lower = middle - m_back->getContentSize().height / 2;
    return m_toast->isVisible() && m_bulletin->getPositionY() < upper &&
           m_bulletin->getPositionY() + float(m_bulletin->Height()) > lower;
}

// Fades the panel of the news when the end of the text leaves it. Notices are paler over windows and battles,
// and hidden while a reward is presented; news of an operator aren't. Under a toast, all news are hidden.
void MsgInfoFrame::fadeBulletin() {
    const float width = float(m_bulletinList->Width()), x = m_bulletinText->getPositionX();
    // How far the end of the text is from the edge behind which it disappears.
    const float remaining = IsArial() ? width - x : x + m_bulletinText->getFontContentSize().width;
    // The text fades over the last quarter of its way.
    const float fading = std::clamp(4 * remaining / width, 0.f, 1.f);
    constexpr float pale = 0.7f;
    const bool isHidden = isUnderToast() || (m_notice && Screens::isShown("GetRewardFrame"));
    const bool isPale = m_notice && (openWindow() || isAboveBattle());
    const float light = isHidden ? 0 : isPale ? pale : 1;
    const auto opacity = uint8_t(255 * light * m_bulletinLight * fading);
    m_bulletinText->setOpacity(opacity);
    for (const char* part : {"Ground", "FadeLeft", "FadeRight"})
        m_bulletin->Find<D_Image>(part)->setOpacity(opacity);
}

void MsgInfoFrame::ReFlashBulletin() {
    if (m_playing && !m_notice) return;  // news of an operator are running
    const MsgNoticeInfo* notice = scrollingNotices->PickNoticeInfo();
    std::optional<uint32_t> id;
    if (notice) id = notice->id;
    if (id == m_notice) return;
    if (notice)
        ShowBulletin(text(notice->text), 1);
    else
        StopBulletin();
    m_notice = id;
    if (m_playing) placeBulletin(0);
}
