#include "Classes/UI/Dungeons/ValleyMap.h"

#include <utility>

#include "Classes/Data/ModeTables.h"
#include "Classes/Logic/Dungeons/Dungeons.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "Classes/Widgets/ExtraWidth.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

void ValleyMap::attach(D_Canvas* canvas) {
    m_canvas = canvas;
    m_list = canvas->Find<D_ListBox>("ListBoxSub");
    for (const char* piece : {"CanvasItemNode", "CanvasItemNodeLock", "MapBkgCanvas", "ImageLineNode"})
        canvas->Show(piece, false);
}

void ValleyMap::clear() {
    if (m_list) m_list->RemoveAll();
    m_map = nullptr;
    m_chosen = 0;
}

bool ValleyMap::show(const T_DungenGroup& valley) {
    choose(0);
    auto map = m_maps.find(valley.KindID);
    if (map == m_maps.end())
        map = m_maps.emplace(valley.KindID, NodeMap::load(formatText("dungen_%d.xml", valley.KindID))).first;
    if (map->second.places.empty()) {
        clear();
        return false;
    }

    const bool isNew = !m_map || m_map->getTag() != valley.KindID;
    if (isNew && !begin(valley)) return false;
    addRoads(map->second, isNew);
    for (const NodeMap::Place& place : map->second.places) {
        const T_DungenInfo* dungeon = dungeonTables().GetDungenInfo(place.id);
        if (dungeon && dungeon->KindID == valley.KindID) addStage(place.id, place.at);
    }
    return true;
}

// Replaces the last map by one that has only its background.
bool ValleyMap::begin(const T_DungenGroup& valley) {
    clear();
    m_map = m_list->Append();
    if (!m_map) return false;
    m_map->RemoveAll();  // lists reuse their cells without clearing them
    m_map->setTag(valley.KindID);
    if (auto* ground = static_cast<D_Canvas*>(m_canvas->Find<D_Canvas>("MapBkgCanvas")->Clone())) {
        m_map->Append(ground, "MapBkg");
        ground->setPosition(0, 0);
        ground->setVisible(true);
        if (valley.Ground) ground->SetPicture("Img", formatText("ui/res/dunge/map_%d.png", valley.Ground));
    }
    return true;
}

// Draws the roads. A road is lit if the player can reach both of its ends.
void ValleyMap::addRoads(const NodeMap& map, bool isNew) {
    auto* model = m_canvas->Find<D_Image>("ImageLineNode");
    for (const NodeMap::Road& road : map.roads) {
        const bool open =
            playerDungeons->IsCanAtkDungens(road.from) && playerDungeons->IsCanAtkDungens(road.to);
        for (size_t i = 0; i < road.stones.size(); ++i) {
            const std::string name = formatText("%d_%d_%d", road.from, road.to, int(i));
            if (isNew) {
                auto* stone = makeControl<D_Image>(float(model->Width()), float(model->Height()));
                stone->SetSizeMode(model->GetSizeMode());
                m_map->Append(stone, name);
                placeOnMap(stone, road.stones[i]);
            }
            m_map->SetPicture(name, open ? "ui/res/dunge/unlock_path.png" : "ui/res/dunge/lock_path.png");
        }
    }
}

// Places a control on the map. The map's picture is stretched in a wide window, so the control moves along
// with it, but keeps its shape.
void ValleyMap::placeOnMap(D_Control* control, Point at) const {
    const float width = m_map->getContentSize().width, half = control->getContentSize().width / 2;
    const float stretch = width / (width - ExtraWidth::ofWindow());
    control->setPosition((uiScaled(at.x) + half) * stretch - half, uiScaled(at.y));
}

D_Canvas* ValleyMap::addFlag(const char* model, int tag, Point at) {
    auto* copy = static_cast<D_Canvas*>(m_canvas->Find<D_Canvas>(model)->Clone());
    m_map->Append(copy, std::to_string(tag));
    copy->setTag(tag);
    placeOnMap(copy, at);
    copy->setVisible(true);
    return copy;
}

D_Canvas* ValleyMap::flag(uint16_t dungeon) const {
    return m_map && dungeon ? dynamic_cast<D_Canvas*>(m_map->GetControl(std::to_string(dungeon))) : nullptr;
}

void ValleyMap::addStage(uint16_t id, Point at) {
    // A stage with an odd `Type` has a better reward.
    const bool isStrong = dungeonTables().GetDungenInfo(id)->Type % 2;
    const char* picture = isStrong ? "ui/res/dunge/dunge_elite_flag.png" : "ui/res/dunge/dunge_flag.png";
    if (!playerDungeons->IsCanAtkDungens(id)) return addClosedStage(id, at, picture, isStrong);
    m_map->RemoveControl(std::to_string(-id));
    D_Canvas* stage = flag(id);
    if (!stage) {
        constexpr Point middle{75, 86};
        stage = addFlag("CanvasItemNode", id, at - middle);
        stage->SetTouchEnable(true);
        ::onTap(stage, this, [this, stage] { tapped(stage); });
    }
    stage->SetPicture("ImageDungeFlag", picture);
    for (const char* hidden : {"ImageNoPass", "ImageDifficulty"}) stage->Show(hidden, false);
    shine(id);
    const int passed = playerDungeons->GetDungensStar(id),
              stars = passed == Dungeons::NeverPassed ? 0 : passed;
    for (int i = 1; i <= Dungeons::MostStars; ++i) {
        auto* star = stage->Find<D_Image>(formatText("CanvasStar.ImgStar_%d", i));
        star->setVisible(stars > 0);
        star->SetGray(i > stars);
        star->setOpacity(i > stars ? 200 : 255);
    }
}

void ValleyMap::addClosedStage(uint16_t id, Point at, const char* picture, bool isStrong) {
    if (m_map->GetControl(std::to_string(-id))) return;
    constexpr Point middle{45, 75};
    D_Canvas* stage = addFlag("CanvasItemNodeLock", -id, at - middle);
    stage->SetPicture("ImageDungeFlag", picture);
    stage->Find<D_Image>("ImageDungeFlag")->SetGray(true);
    stage->Show("ImageDungeLock", !isStrong);
    stage->Show("ImageDungeLock2", isStrong);
    stage->Show("ImageDifficulty", false);
}

void ValleyMap::tapped(D_Control* control) {
    const auto dungeon = uint16_t(control->getTag());
    if (dungeon != m_chosen) {  // the flag stays larger until another stage is chosen
        const auto swell = [](float seconds) { return ScaleBy::create(seconds, 1.2f); };
        control->run(Sequence::create({swell(0.1f), swell(0.08f), swell(0.08f)->reverse()}));
    }
    m_tapped(dungeon);
}

void ValleyMap::choose(uint16_t dungeon) {
    const uint16_t last = std::exchange(m_chosen, dungeon);
    D_Canvas* lastFlag = flag(last);
    if (lastFlag && dungeon != last) {
        lastFlag->stopActions();
        lastFlag->setScale(1);
        lastFlag->SetFinal(false);
    }
    if (D_Canvas* chosenFlag = flag(dungeon)) chosenFlag->SetFinal(true);  // the next tap on it attacks
    shine(last);
    shine(dungeon);
}

// The chosen stage has a light. Other open stages that were never won have a pulsing one.
void ValleyMap::shine(uint16_t dungeon) {
    D_Canvas* stage = flag(dungeon);
    if (!stage) return;
    const bool isChosen = dungeon == m_chosen;
    const bool pulses = !isChosen && playerDungeons->GetDungensStar(dungeon) == Dungeons::NeverPassed;
    auto* light = stage->Find<D_Image>("ImageDungeShine");
    light->stopActions();
    light->setOpacity(255);
    light->setVisible(isChosen || pulses);
    if (!pulses) return;
    constexpr float seconds = 0.9f;
    light->run(
        RepeatForever::create(Sequence::create({FadeTo::create(seconds, 90), FadeTo::create(seconds, 255)})));
}
