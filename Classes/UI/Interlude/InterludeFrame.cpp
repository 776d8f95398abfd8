#include "Classes/UI/Interlude/InterludeFrame.h"

#include <algorithm>
#include <utility>

#include "Classes/Battle/video/VideoFileManager.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/Stage.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Interlude/InterludeCloudFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/render/Texture.h"

using namespace engine;

namespace {

constexpr int AboveOtherScreens = 5;
constexpr int Pictures = 6, MostDots = 4;
constexpr float PictureSeconds = 0.15f, DotSeconds = 0.3f;
constexpr float FadeInSeconds = 0.15f, FadeOutSeconds = 0.3f;
constexpr float LogoDrop = 160;  // how far the logo moves down, to make room for the panel with two players
constexpr int HeroRows = 5, HeroesInARow = 2;
constexpr uint32_t TextLoading = 994341;

std::string pictureFile(int index) { return formatText("ui/res/interlude/00%d.png", index + 1); }

}  // namespace

// --- Set-up

void InterludeFrame::_initUI() {
    BaseFrame::_initUI();
    if (m_pFrame) {
        m_pFrame->ZOrder(AboveOtherScreens);
        m_pFrame->SetEvtPriority(AboveScreens);
    }
    find(m_background, "BkImg");
    m_background->SetReleaseTexture(false);  // stays loaded, since the screen opens often and at once
    find(m_logo, "LogoImg");
    find(m_loading, "LoadLabel");
    find(m_back, "CanvasBack");
    find(m_backImage, "CanvasBack.Img");
    find(m_multiInfo, "CanvsMultiInfo");
    find(m_leave, "CanvasMultiPveBack");
    find(m_timeLabel, "TimedownLabel");
    initSide(m_upper, "");
    initSide(m_lower, "2");
    m_logoY = m_logo->getPosition().y;
    m_loadingY = m_loading->getPosition().y;
    m_multiPlace = m_multiInfo->getPosition();
    onClick(m_back, &InterludeFrame::_backBtnClick, Silent);
    onClick(m_leave, &InterludeFrame::_multiPveBackBtnClick, Silent);
}

void InterludeFrame::initSide(Side& side, const std::string& number) {
    const std::string list = "CanvsMultiInfo.SelectedListBox" + number;
    find(side.head, "CanvsMultiInfo.CanvasName" + number);
    find(side.name, "CanvsMultiInfo.CanvasName" + number + ".NameLabel");
    find(side.heroes, list);
    find(side.skill, "CanvsMultiInfo.CanvasSkill" + number);
    find(side.spell, "CanvsMultiInfo.CanvasSkill" + number + ".Img");
    for (int row = 1; row <= HeroRows; ++row)
        for (int i = 1; i <= HeroesInARow; ++i) {
            D_Canvas* box = nullptr;
            find(box, formatText("%s.RowCanvs_%d.HeroCanvs_%d", list, row, i));
            box->SetTouchEnable(false);
            box->setVisible(false);
            side.boxes.push_back(box);
        }
}

void InterludeFrame::_initData() {
    const float drop = isCoop() ? uiScaled(LogoDrop) : 0;
    m_logo->setPosition(m_logo->getPosition().x, m_logoY - drop);
    m_loading->setPosition(m_loading->getPosition().x, m_loadingY - drop);
    showLogo(!isCoop());
    m_multiInfo->stopActions();
    m_multiInfo->setVisible(false);
    m_leave->setVisible(false);
    SetTimeDown(0);
    if (!isCoop()) return;
    m_lower.show(false);
    _showMultiInfo();
}

void InterludeFrame::Side::show(bool shown) {
    for (D_Canvas* part : {head, heroes, skill}) part->setVisible(shown);
}

void InterludeFrame::showLogo(bool shown) {
    m_logo->setVisible(shown);
    m_loading->setVisible(shown);
}

// --- Opening and closing

void Interlude::show(int backSeconds, FormBase* back, bool fadeIn) {
    InterludeFrame::Instance()->PlayStart(backSeconds, back, fadeIn);
}
void Interlude::hide() { InterludeFrame::Instance()->PlayEnd(); }
bool Interlude::isClosingWindow() { return InterludeFrame::Instance()->isClosingWindow(); }
void Interlude::whenCovered(std::function<void()> close) {
    InterludeFrame::Instance()->whenCovered(std::move(close));
}

// Whether the screen may open: not if it is shown already. If it is just fading out, it is closed first, and
// opens anew.
bool InterludeFrame::prepareOpening() {
    if (IsShow() && m_fadesOut) Close();
    return !IsShow();
}

void InterludeFrame::PlayStart(int backSeconds, FormBase* back, bool fadeIn) {
    if (!prepareOpening()) return;
    Show();
    m_fadesOut = false;
    m_returnTo = back;
    m_wentBack = false;
    m_leaving.release();
    m_picture = m_dots = 0;
    m_pictureTime = m_dotTime = 0;
    m_fadesIn = fadeIn;
    const auto open = [fadeIn](auto* part) {
        part->stopActions();
        part->setOpacity(fadeIn ? 0 : 255);
        if (fadeIn) part->run(FadeIn::create(FadeInSeconds));
    };
    open(m_background);
    open(m_logo);
    if (fadeIn) m_loading->setVisible(false);  // until the map's own texts are covered
    if (fadeIn)
        m_background->run(Sequence::create(Delay::create(FadeInSeconds),
                                           Call::create(bind(this, &InterludeFrame::covers))));
    Update(0);
    Stage::Instance()->PlayInterludeFrame(true);
    delayBackButton(backSeconds);
}

void InterludeFrame::whenCovered(std::function<void()> close) {
    if (!IsShow() || !m_fadesIn) return close();
    m_whenCovered.push_back(std::move(close));
}

void InterludeFrame::covers() {
    if (m_fadesIn) m_loading->setVisible(m_logo->isVisible());
    m_fadesIn = false;
    for (const auto& close : std::exchange(m_whenCovered, {})) close();
}

void InterludeFrame::delayBackButton(int seconds) {
    const float standard = isCoop() ? 0 : LostSeconds;  // battles for two have an exit of their own instead
    m_backDelay = seconds > 0 ? float(seconds) : standard;
    m_backTime = 0;
    m_back->SetTouchEnable(false);
    m_back->setVisible(m_backDelay > 0);
    m_backImage->stopActions();
    if (m_backDelay <= 0) return;
    const float fade = std::min(m_backDelay / 2, 3.f);
    m_backImage->setOpacity(0);
    m_backImage->run(Sequence::create(Delay::create(m_backDelay - fade), FadeIn::create(fade)));
}

void InterludeFrame::PlayStartForMultiPve(InterludeFrameType type, FormBase* back) {
    if (!prepareOpening()) return;
    m_type = type;
    PlayStart(0, back);
}

void InterludeFrame::PlayEnd() {
    if (!IsShow()) return;
    covers();
    m_fadesOut = true;
    m_multiInfo->stopActions();
    m_multiInfo->setVisible(false);
    Stage::Instance()->PlayInterludeFrame(false);
    SetTimeDown(0);
    m_backDelay = m_backTime = 0;
    m_back->setVisible(false);
    m_loading->setVisible(false);
    for (D_Image* image : {m_background, m_logo}) {
        image->stopActions();
        image->setOpacity(255);
    }
    m_logo->run(FadeOut::create(FadeOutSeconds));
    m_background->run(Sequence::create(FadeOut::create(FadeOutSeconds),
                                       Call::create(bind(this, &InterludeFrame::_playStopCallback))));
}

void InterludeFrame::_playStopCallback() {
    Close();
    if (GameFrame* city = GameFrame::Instance(); city && city->IsShow()) city->ShowCompleted();
}

void InterludeFrame::Close(bool animated) {
    if (!IsShow()) return;
    covers();
    Stage::Instance()->PlayInterludeFrame(false);
    m_type = InterludeBattle;
    BaseFrame::Close(animated);
}

// Before a battle for two, this button isn't shown.
void InterludeFrame::_backBtnClick(D_Control*) {
    const bool isFirstTap = !std::exchange(m_wentBack, true);
    // From a replay, for instance, the player returns to a screen; from a battle that he has requested, he
    // returns home.
    const bool returnsToScreen = m_returnTo.get();
    const bool answerIsLost = m_backTime >= LostSeconds;
    if (isFirstTap && !returnsToScreen) Battles::turnBack();  // the server's answer leads him home
    if ((isFirstTap && returnsToScreen) || answerIsLost) goBack();
}

void InterludeFrame::goBack() {
    // If a video is being downloaded, it won't be played when it arrives.
    VideoFileManager::Instance()->RequestBreakoff();
    FormBase* screen = m_returnTo;
    if (!screen) return Battles::giveUp();
    PlayEnd();
    screen->ShowFrame();
}

bool InterludeFrame::CheckIsBack() { return Battles::goHomeIfTurnedBack(); }

// --- Time

void InterludeFrame::animate(float seconds) {
    m_pictureTime -= seconds;
    if (m_pictureTime <= 0) {
        m_pictureTime = PictureSeconds;
        m_logo->SetImage(pictureFile(m_picture));
        m_picture = (m_picture + 1) % Pictures;
        TextureCache::preload(pictureFile(m_picture));  // loads the next picture while this one is shown
    }
    m_dotTime -= seconds;
    if (m_dotTime <= 0) {
        m_dotTime = DotSeconds;
        m_loading->SetText(GetTextInfo(TextLoading) + std::string(size_t(m_dots), '.'));
        m_dots = (m_dots + 1) % (MostDots + 1);
    }
}

void InterludeFrame::Update(float seconds) {
    animate(seconds);
    const float before = m_backTime;
    m_backTime += seconds;
    const auto passes = [&](float moment) { return before < moment && m_backTime >= moment; };
    if (passes(m_backDelay)) m_back->SetTouchEnable(true);
    if (m_wentBack && passes(LostSeconds)) return goBack();
    if (isCoop() && m_backTime >= LostSeconds) ShowMultiPveBackBtn();
    if (m_countTotal > 0) countDown(seconds);
}

void InterludeFrame::SetTimeDown(float seconds) {
    if (!IsShow()) return;  // without this screen the player doesn't wait for a battle
    m_countTotal = seconds;
    m_countTime = 0;
    m_countShown = 0;
    m_timeLabel->stopActions();
    m_timeLabel->StopFadeOut();
    m_timeLabel->SetText("");
    m_timeLabel->setVisible(seconds > 0);
}

// Shows each second as a number that grows and fades.
void InterludeFrame::countDown(float seconds) {
    m_countTime += seconds;
    const int left = int(std::max(m_countTotal - m_countTime, 0.f) + 0.5f);
    if (left != m_countShown) {
        m_countShown = left;
        m_timeLabel->stopActions();
        m_timeLabel->StopFadeOut();
        m_timeLabel->SetText(std::to_string(left));
        m_timeLabel->setScale(1);
        m_timeLabel->run(ScaleBy::create(0.6f, 2));
        m_timeLabel->FadeOut(1);
    }
    if (m_countTime < m_countTotal) return;
    m_countTotal = 0;
    if (timeIsUp) timeIsUp();
}

// --- Two players

// Lets the panel with both players drop in and swing once.
void InterludeFrame::_showMultiInfo() {
    const auto [x, y] = m_multiPlace;
    const float lowest = y - uiScaled(80), highest = y + uiScaled(100);
    m_multiInfo->setPosition(x, float(m_pFrame->Height()) + float(m_multiInfo->Height()));
    m_multiInfo->setVisible(true);
    m_multiInfo->run(Sequence::create({MoveTo::create(0.5f, {x, lowest}), MoveTo::create(0.09f, {x, highest}),
                                       MoveTo::create(0.03f, m_multiPlace), Delay::create(0.06f),
                                       Call::create(bind(this, &InterludeFrame::_multiInfoShown))}));
}

void InterludeFrame::_multiInfoShown() {
    const bool teammateIsShown = m_lower.heroes->isVisible();
    m_logo->setVisible(!teammateIsShown);
    if (m_type == InterludeCoopWithExit) m_leave->setVisible(true);
}

void InterludeFrame::_reflashHeroList(Side& side, std::vector<const Hero*> heroes) {
    std::sort(heroes.begin(), heroes.end(), SortHero);
    size_t next = 0;
    for (const Hero* hero : heroes) {
        const T_HeroInfo* kind = hero->GetHeroInfo();
        if (!kind || next == side.boxes.size()) continue;
        D_Canvas* box = side.boxes[next++];
        auto image = [box](const char* name) { return box->Find<D_Image>(name); };
        box->Find<D_Label>("LvlLabel")->SetText(levelText(hero->GetLvl()));
        ShowHeroStars(box, hero);
        image("IconImg")->SetImage(kind->Icon_s);
        SetHeroBkgByHero(image("HeadBkImg"), hero);
        image("CareerImg")->ClearImage();
        box->setVisible(true);
    }
    // Hides the cells of heroes from the last battle.
    for (; next < side.boxes.size(); ++next) side.boxes[next]->setVisible(false);
}

void InterludeFrame::UpdateMultiPveInfoTop(std::vector<const Hero*> heroes, int spell) {
    if (!m_pFrame) return;
    m_upper.show(true);
    m_upper.name->SetText(ownName());
    _reflashHeroList(m_upper, std::move(heroes));
    constexpr bool upper = true;
    UpdateMultiPveMagic(upper, spell);
}

void InterludeFrame::UpdateMultiPveInfoButtom(const std::string& name, std::vector<const Hero*> heroes) {
    if (!m_pFrame) return;
    m_lower.show(true);
    m_backTime = 0;
    showLogo(false);
    m_leave->setVisible(false);
    _reflashHeroList(m_lower, std::move(heroes));
    m_lower.name->SetText(name);
    if (!IsShow()) return;
    m_lower.name->setScale(1.5f);
    m_lower.name->run(Sequence::create(ScaleTo::create(0.1f, 0.8f), ScaleTo::create(0.1f, 1)));
}

void InterludeFrame::UpdateMultiPveMagic(bool upper, int spell) {
    const T_MagicInfo* row = magicTables().GetMagicInfo(uint16_t(spell));
    if (m_pFrame && row) (upper ? m_upper : m_lower).spell->SetImage(row->ImageIcon);
}

void InterludeFrame::ShowMultiPveBackBtn() {
    if (IsShow() && isCoop() && !m_fadesOut) m_leave->setVisible(true);
}

void InterludeFrame::_multiPveBackBtnClick(D_Control*) {
    if (leaveRoom && m_leaving.take()) leaveRoom();
}

void InstallInterlude() {
    Screens::add("InterludeFrame", [] { return InterludeFrame::Instance(); });
    Screens::add("InterludeCloudFrame", [] { return InterludeCloudFrame::Instance(); });
    StageHub::get().interlude = [](float seconds) { InterludeFrame::Instance()->Update(seconds); };
}
