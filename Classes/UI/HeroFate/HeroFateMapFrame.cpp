#include "Classes/UI/HeroFate/HeroFateMapFrame.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/HeroFate/HeroFate.h"
#include "Classes/UI/HeroFate/HeroFateHomeFrame.h"
#include "Classes/UI/HeroFate/HeroFateMapInfoFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"
#include "engine/base/Random.h"

using namespace engine;

namespace {

constexpr int CloudEffect = 171, EnterEffect = 176;
constexpr int FloatingMap = 3;        // this valley moves up and down
constexpr int FloatingAction = 1001;  // tag of the action that moves it

}  // namespace

HeroFateMapFrame::HeroFateMapFrame() : BaseFrame("HeroFateMap.xml") {}

void HeroFateMapFrame::_initUI() {
    BaseFrame::_initUI();
    for (D_Control* control : get<D_Canvas>("MapCanvas.Area")->controls()) {
        auto* canvas = dynamic_cast<D_Canvas*>(control);
        if (!canvas) continue;
        const int map = numberIn(canvas->GetName());
        m_areas.push_back({.canvas = canvas, .house = canvas->Find<D_Image>("ImgB"), .map = map});
        onTap(canvas, this, [this, map] { areaClick(map); });
        // Some valleys have further parts that can be tapped.
        for (const char* part : {"Touch1", "Touch2"})
            if (D_Control* touch = canvas->GetControl(part))
                onTap(touch, this, [this, map] { areaClick(map); });
    }
    onClick("InfoCanvas.ImgHead", [] { HeroFateMapInfoFrame::Instance()->Show(); });
    onClick("HomeBtn", [this] { Close(); });
}

void HeroFateMapFrame::_setText() {
    BaseFrame::_setText();
    setText("InfoCanvas.LabelName", Texts::FateMap);
}

void HeroFateMapFrame::_initData() {
    BaseFrame::_initData();
    _setSelectArea(nullptr);
    setText("InfoCanvas.LabelNum",
            formatText("%d/%d", int(Player_HeroFate::Instance()->GetHeroFates().size()),
                       int(heroFateTables().fateHeroMax())));
    m_clouds.play(CloudEffect, get("MapCanvas.ImgCloud"));
    m_houses.stop();
    for (const Area& area : m_areas) popUp(area);
}

void HeroFateMapFrame::popUp(const Area& area) {
    D_Image* house = area.house;
    house->stopActions();
    house->setRotation(0);
    house->setScale(0.7f);
    house->setAnchor({0.5f, 0.12f});
    const float pause = float(randomInt() % 6) / 10;  // seconds
    std::vector<FiniteAction*> steps = {Delay::create(pause)};
    for (float angle : {20.f, 8.f, 3.2f}) {
        steps.push_back(RotateTo::create(0.04f, -angle));
        steps.push_back(RotateTo::create(0.08f, angle));
        steps.push_back(RotateTo::create(0.04f, 0));
    }
    steps.push_back(ScaleTo::create(0.1f, 1.2f));
    steps.push_back(ScaleTo::create(0.1f, 1));
    steps.push_back(Call::create(bind(this, [this, &area] { raised(area); })));
    house->run(Sequence::create(steps));
}

void HeroFateMapFrame::raised(const Area& area) {
    const int effect = size_t(area.map) < std::size(ValleyEffects) ? ValleyEffects[area.map] : 0;
    if (effect) m_houses.add(effect, area.house);
    if (area.map != FloatingMap || area.canvas->findAction(FloatingAction)) return;
    auto* up = MoveBy::create(2.8f, {0, uiScaled(10)});
    auto* afloat = RepeatForever::create(Sequence::create({up, up->reverse()}));
    afloat->setTag(FloatingAction);
    area.canvas->run(afloat);
}

void HeroFateMapFrame::_setSelectArea(const Area* chosen) {
    m_enter.stop();
    m_selected = chosen ? chosen->map : 0;
    for (const Area& area : m_areas) {
        area.canvas->setScale(&area == chosen ? 1.1f : 1.f);
        area.canvas->Show("ImgSelect", &area == chosen);
    }
    if (chosen) m_enter.play(EnterEffect, chosen->canvas->Find("ImgEnter"));
}

void HeroFateMapFrame::SetSelectArea(uint8_t map) {
    if (!IsShow()) return;
    const auto area =
        std::find_if(m_areas.begin(), m_areas.end(), [=](const Area& a) { return a.map == map; });
    _setSelectArea(area == m_areas.end() ? nullptr : &*area);
}

void HeroFateMapFrame::areaClick(int map) {
    if (m_selected == map) return HeroFateHomeFrame::Instance()->Show(uint8_t(map));
    SetSelectArea(uint8_t(map));
}

void HeroFateMapFrame::Close(bool animated) {
    if (!IsShow()) return;
    for (Effects* effects : {&m_clouds, &m_houses, &m_enter}) effects->stop();
    BaseFrame::Close(animated);
    g_bDoCheckNotify = true;
}
