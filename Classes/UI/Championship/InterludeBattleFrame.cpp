#include "Classes/UI/Championship/InterludeBattleFrame.h"

#include <cmath>

#include "Classes/Data/TextTables.h"
#include "Classes/Net/NetCenter/ChampionshipMessages.h"
#include "Classes/Platform/base/TimeUnits.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Championship/HeroChampionshipFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Scheduler.h"

using namespace engine;

namespace {

constexpr uint32_t TextSearches = 117037;
constexpr int Above = 5, Logos = 6;  // `Above`: the Z order over other screens
constexpr float LogoSeconds = 0.15f, TextSeconds = 0.3f, FadeSeconds = 0.3f;
constexpr float BackSeconds = 3;  // until the player can cancel the search

void fadeIn(D_Image* image, float seconds) {
    image->stopActions();
    image->setOpacity(0);
    image->run(FadeIn::create(seconds));
}
void fadeOut(D_Image* image, float seconds) {
    image->stopActions();
    image->setOpacity(255);
    image->run(FadeOut::create(seconds));
}

}  // namespace

InterludeBattleFrame::InterludeBattleFrame() : BaseFrame("interlude_battle.xml") {}

void InterludeBattleFrame::_initUI() {
    BaseFrame::_initUI();
    layout()->ZOrder(Above);
    layout()->SetEvtPriority(AboveScreens);
    onClick("CanvasBack", [this] { cancel(); });
}

void InterludeBattleFrame::PlayStart() {
    if (IsShow() && !m_ends) return;
    Show();
    m_ends = false;
    m_waited = 0;
    m_nextLogo = LogoSeconds;
    m_nextText = TextSeconds;
    show("LogoImg");
    get<D_Image>("LogoImg")->stopActions();
    get<D_Image>("LogoImg")->setOpacity(255);
    setPicture("LogoImg", "ui/res/interlude/001.png");
    fadeIn(get<D_Image>("BkImg"), LogoSeconds);
    setText("LoadLabel", TextSearches);
    setText("LabelTime", "");
    show("CanvasBack", false);
    Scheduler::schedule(bind(this, &InterludeBattleFrame::update));
    update(0);
}

void InterludeBattleFrame::update(float seconds) {
    if (!IsShow() || m_ends) return;
    const bool couldCancel = m_waited >= BackSeconds;
    m_waited += seconds;
    for (m_nextLogo -= seconds; m_nextLogo <= 0; m_nextLogo += LogoSeconds)
        setPicture("LogoImg", formatText("ui/res/interlude/%03d.png", m_logo++ % Logos + 1));
    for (m_nextText -= seconds; m_nextText <= 0; m_nextText += TextSeconds)
        setText("LoadLabel", GetTextInfo(TextSearches) + std::string(size_t(m_dots++ % 4), '.'));
    if (!couldCancel && m_waited >= BackSeconds) {
        show("CanvasBack");
        fadeIn(get<D_Image>("CanvasBack.Img"), FadeSeconds);
    }
    setText("LabelTime", timeUnitText(FormateSeconds, formatText("%02d", int(std::ceil(m_waited)))));
}

void InterludeBattleFrame::cancel() {
    HeroChampionshipFrame::Instance()->Show();
    PlayEnd();
    RequestHeroChampionshipCancelMatch();
}

void InterludeBattleFrame::PlayEnd() {
    if (!IsShow() || m_ends) return;
    m_ends = true;
    for (const char* picture : {"BkImg", "LogoImg"}) fadeOut(get<D_Image>(picture), FadeSeconds);
    setText("LoadLabel", "");
    setText("LabelTime", "");
    show("CanvasBack", false);
    Scheduler::unschedule(bind(this, &InterludeBattleFrame::update));
    const auto close = [this] {
        if (m_ends) Close();  // otherwise another search has begun meanwhile
    };
    layout()->GetRoot()->run(Sequence::create(Delay::create(FadeSeconds), Call::create(bind(this, close))));
}

void InterludeBattleFrame::Close(bool animated) {
    m_ends = false;
    Scheduler::unschedule(bind(this, &InterludeBattleFrame::update));
    BaseFrame::Close(animated);
}
