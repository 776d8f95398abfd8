#include "Classes/UI/Territory/TerritoryWidgets.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;
using engine::Point;

namespace {

constexpr const char *darkPoint = "ui/res/dunge/unlock_path.png", *lightPoint = "ui/res/territory/light.png";

ConsortiaTerritoryMgr& war() { return *ConsortiaTerritoryMgr::Instance(); }
Point scaled(Point at) { return {uiScaled(at.x), uiScaled(at.y)}; }

D_Canvas* copyTemplate(BaseFrame* frame, const std::string& name) {
    return static_cast<D_Canvas*>(frame->get<D_Canvas>("NodeCanvas." + name)->Clone());
}

// Places a control by the point `foot`, not by its corner.
void placeByFoot(D_Control* control, Point foot) {
    control->setPlacedByCorner(false);
    control->setAnchor(foot);
}

// Returns which part of the road is covered, from 0 to 1.
float coveredPart(float secondsLeft) {
    return std::clamp(1 - secondsLeft / TerritoryRules::MarchSeconds, 0.f, 1.f);
}

// The template for a fort, and its picture; null: the one in the template.
struct FortLook {
    const char *canvas, *picture;
    float foot;  // height of the foot in the picture, from 0 (lower edge) to 1
};
const FortLook& lookOf(const T_Ty_FortData& fort) {
    static constexpr FortLook looks[] = {{.canvas = "CanvasFortCamp", .picture = nullptr, .foot = 0.33f},
                                         {.canvas = "CanvasFort10", .picture = "fort10", .foot = 0.38f},
                                         {.canvas = "CanvasFort30", .picture = "fort30", .foot = 0.33f},
                                         {.canvas = "CanvasFort100", .picture = "fort100", .foot = 0.4f}};
    static_assert(std::size(looks) == T_Ty_FortData::Castle - T_Ty_FortData::CampLook + 1);
    const int look = std::clamp<int>(fort.show, T_Ty_FortData::CampLook, T_Ty_FortData::Castle);
    return looks[look - T_Ty_FortData::CampLook];
}

}  // namespace

const Ty_UI_Fort* TerritoryWidgets::fort(int id) const {
    const auto found = std::ranges::find(forts, id, &Ty_UI_Fort::id);
    return found == forts.end() ? nullptr : &*found;
}

const Ty_UI_FortLine* TerritoryWidgets::road(int a, int b) const {
    const auto found = std::ranges::find_if(roads, [=](const auto& road) { return road.joins(a, b); });
    return found == roads.end() ? nullptr : &*found;
}

// --- Forts

Ty_UI_Fort::Ty_UI_Fort(BaseFrame* frame, D_Canvas* layer, const T_Ty_FortData& fort, int map)
    : m_canvas(copyTemplate(frame, lookOf(fort).canvas)),
      m_id(fort.id),
      m_isCamp(fort.type == T_Ty_FortData::Camp) {
    constexpr int mapWithOwnPictures = 2;
    const FortLook& look = lookOf(fort);
    m_canvas->setVisible(true);
    m_canvas->SetTouchEnable(true);
    m_canvas->setTag(m_id);
    placeByFoot(m_canvas, {0.5f, look.foot});
    m_canvas->setPosition(scaled(fort.at));
    layer->Append(m_canvas, formatText("%d_Fort", m_id));
    if (look.picture)
        m_canvas->SetPicture("ImageFort", formatText("ui/res/territory/%s%s.png", look.picture,
                                                     map == mapWithOwnPictures ? "_2" : ""));
}

void Ty_UI_Fort::refresh() {
    const TerritoryFort* fort = war().GetTerritoryFort(m_id);
    if (!fort) return;
    showEffects(*fort);
    const TerritoryConsortia* guild = m_isCamp ? war().GetTyConsortiaByCampFortID(m_id) : nullptr;
    m_canvas->Show("ImageFlag", !m_isCamp || guild);
    m_canvas->SetPicture("ImageFlag", war().GetTyConsoritiaFlagRes(fort->holder));
    if (m_isCamp) m_canvas->SetText("LabelName", guild ? text(guild->name) : "");
    showLineupCounts();
}

void Ty_UI_Fort::showEffects(const TerritoryFort& fort) {
    constexpr int fightEffect = 24510, gatheringEffect = 24511, ringEffect = 24512;
    const bool isFought = fort.isFought && !m_isCamp;
    if (isFought != m_fight.isPlaying()) {
        m_fight.stop();
        if (isFought) m_fight.add(fightEffect, m_canvas->Find("ImageFight"));
    }
    const bool isCalledTo = war().rally() == m_id;
    if (isCalledTo != m_rally.isPlaying()) {
        m_rally.stop();
        if (!isCalledTo) return;
        m_rally.add(gatheringEffect, m_canvas->Find("ImageRally"));
        m_rally.add(ringEffect, m_canvas->Find("ImageRallyFloorRing"));
    }
}

// Shows how many line-ups are at the fort, if the player has just requested it.
void Ty_UI_Fort::showLineupCounts() {
    const TerritoryFortLineups* counts = war().GetCheckFortInfo(m_id);
    m_canvas->Show("InfoCanvas", counts && !counts->attackers);
    m_canvas->Show("FightInfoCanvas", counts && counts->attackers);
    if (!counts) return;
    m_canvas->SetText("InfoCanvas.NumLabel", std::to_string(counts->holders));
    m_canvas->SetText("FightInfoCanvas.AtkLabel", std::to_string(counts->attackers));
    m_canvas->SetText("FightInfoCanvas.DefLabel", std::to_string(counts->holders));
}

// --- Roads

Ty_UI_FortLine::Ty_UI_FortLine(BaseFrame* frame, D_Canvas* layer, const T_Ty_FortLineData& road)
    : m_road(road), m_lit(road.points.size(), false) {
    auto* point = frame->get<D_Image>("NodeCanvas.ImageLineNode");
    for (size_t i = 0; i < road.points.size(); ++i) {
        const Point at = scaled(road.points[i]);
        auto* image = static_cast<D_Image*>(point->Clone());
        image->setVisible(true);
        image->SetSizeMode(SizeFit);
        image->SetImage(darkPoint);
        placeByFoot(image, {0.5f, 0.5f});
        image->setPosition(at);
        layer->Append(image, formatText("%d_%d_%d", road.from, road.to, int(i)));
        m_images.push_back(image);
        const Point step = i ? at - m_points.back() : Point{};
        m_distance.push_back(i ? m_distance.back() + std::hypot(step.x, step.y) : 0);
        m_points.push_back(at);
    }
}

void Ty_UI_FortLine::refresh() {
    const float length = m_distance.empty() ? 0 : m_distance.back();
    std::vector<bool> lit(m_images.size(), false);
    for (int i = 0; i < ConsortiaTerritoryMgr::Lineups; ++i) {
        const std::vector<uint8_t>& path = war().GetReservePath(i);
        for (size_t next = 1; next < path.size(); ++next)
            if (joins(path[next - 1], path[next])) lit.assign(lit.size(), true);
        const TerritoryLineup* lineup = war().GetTerritoryLineup(i);
        if (!lineup || !war().IsTerritoryLineupMoving(i) || !joins(lineup->fort, lineup->target)) continue;
        const float covered = length * coveredPart(war().GetTeamMoveTime(i));
        for (size_t point = 0; point < lit.size(); ++point) {
            const bool isAhead = lineup->fort == m_road.from ? m_distance[point] >= covered
                                                             : m_distance[point] <= length - covered;
            if (isAhead) lit[point] = true;
        }
    }
    for (size_t i = 0; i < lit.size(); ++i)
        if (lit[i] != m_lit[i]) m_images[i]->SetImage(lit[i] ? lightPoint : darkPoint);
    m_lit = std::move(lit);
}

Point Ty_UI_FortLine::pointAt(int from, float part) const {
    if (m_points.size() < 2) return m_points.empty() ? Point{} : m_points.front();
    const float at = m_distance.back() * (from == m_road.from ? part : 1 - part);
    size_t next = 1;
    while (next + 1 < m_points.size() && m_distance[next] < at) ++next;
    const float segment = m_distance[next] - m_distance[next - 1];
    const float share = segment > 0 ? std::clamp((at - m_distance[next - 1]) / segment, 0.f, 1.f) : 1.f;
    const Point a = m_points[next - 1], b = m_points[next];
    return a + (b - a) * share;
}

// --- Line-ups

Ty_UI_Troop::Ty_UI_Troop(BaseFrame* frame, D_Canvas* layer, const char* looks, const std::string& id)
    : m_canvas(copyTemplate(frame, looks)) {
    placeByFoot(m_canvas, {0.5f, 0});
    layer->Append(m_canvas, id);
    hide();
}

void Ty_UI_Troop::setName(const std::string& name) {
    for (const char* label : {"CanvasRun.LabelNum", "CanvasRest.LabelNum"}) m_canvas->SetText(label, name);
}

void Ty_UI_Troop::hide() { m_canvas->setVisible(false); }

void Ty_UI_Troop::update(float seconds, const TerritoryLineup& lineup, float secondsLeft, Point beside,
                         const TerritoryWidgets& map) {
    const bool runs = secondsLeft > 0;
    m_canvas->setVisible(true);
    m_canvas->Show("CanvasRun", runs);
    m_canvas->Show("CanvasRest", !runs);
    if (runs) {
        const Ty_UI_FortLine* road = map.road(lineup.fort, lineup.target);
        if (!road) return;
        const Point before = m_canvas->getPosition();
        const Point now = road->pointAt(lineup.fort, coveredPart(secondsLeft));
        m_canvas->setPosition(now);
        showRunner(seconds, now.x - before.x);
    } else {
        const Ty_UI_Fort* fort = map.fort(lineup.destination());
        if (fort) m_canvas->setPosition(fort->canvas()->getPosition() + scaled(beside));
    }
}

// Turns the runner in the direction in which he has moved along the X axis, and lets him run.
void Ty_UI_Troop::showRunner(float seconds, float movedX) {
    constexpr float stepSeconds = 0.15f;
    constexpr int pictures = 6;
    auto* runner = m_canvas->Find<D_Image>("CanvasRun.ImgRole");
    if (movedX != 0) runner->setScaleX(movedX < 0 ? -1 : 1);
    m_untilStep -= seconds;
    if (m_untilStep > 0) return;
    m_untilStep = stepSeconds;
    runner->SetImage(formatText("ui/res/territory/00%d.png", m_picture + 1));
    m_picture = (m_picture + 1) % pictures;
}
