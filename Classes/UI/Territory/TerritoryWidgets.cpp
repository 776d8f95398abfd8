#include "Classes/UI/Territory/TerritoryWidgets.h"

#include <algorithm>
#include <cmath>

#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;
using engine::Point;

namespace {

constexpr const char *dark = "ui/res/dunge/unlock_path.png", *light = "ui/res/territory/light.png";

ConsortiaTerritoryMgr& war() { return *ConsortiaTerritoryMgr::Instance(); }
Point scaled(Point at) { return {uiScaled(at.x), uiScaled(at.y)}; }

// Places a control by the point `foot`, not by its corner.
void placeByFoot(D_Control* control, Point foot) {
    control->setPlacedByCorner(false);
    control->setAnchor(foot);
}

// Returns which part of the road is covered, from 0 to 1.
float coveredPart(float secondsLeft) {
    return std::clamp(1 - secondsLeft / TerritoryRules::MarchSeconds, 0.f, 1.f);
}

}  // namespace

// --- Forts

Ty_UI_Fort::Ty_UI_Fort(BaseFrame* frame, D_Canvas* place, const T_Ty_FortData& fort, int map)
    : m_fort(fort.id), m_isCamp(fort.type == T_Ty_FortData::Camp) {
    struct Look {
        const char *canvas, *picture;
        float foot;  // height of the foot in the picture, from 0 (lower edge) to 1
    };
    constexpr Look looks[] = {{"CanvasFortCamp", nullptr, 0.33f},
                              {"CanvasFort10", "fort10", 0.38f},
                              {"CanvasFort30", "fort30", 0.33f},
                              {"CanvasFort100", "fort100", 0.4f}};
    const Look& look = looks[std::clamp(fort.show, 1, int(std::size(looks))) - 1];
    m_canvas =
        static_cast<D_Canvas*>(frame->get<D_Canvas>(std::string("NodeCanvas.") + look.canvas)->Clone());
    m_canvas->setVisible(true);
    m_canvas->SetTouchEnable(true);
    m_canvas->setTag(fort.id);
    placeByFoot(m_canvas, {0.5f, look.foot});
    m_canvas->setPosition(scaled(fort.at));
    place->Append(m_canvas, formatText("%d_Fort", m_fort));
    if (look.picture)
        m_canvas->SetPicture("ImageFort",
                             formatText("ui/res/territory/%s%s.png", look.picture, map == 2 ? "_2" : ""));
}

void Ty_UI_Fort::refresh() {
    constexpr int fight = 24510, gathering = 24511, ring = 24512;  // effects
    const TerritoryFort* fort = war().GetTerritoryFort(m_fort);
    if (!fort) return;
    const TerritoryConsortia* guild = m_isCamp ? war().GetTyConsortiaByCampFortID(m_fort) : nullptr;
    const bool fought = fort->isFought && !m_isCamp, rallies = war().rally() == m_fort;
    if (fought != m_fight.isPlaying())
        fought ? m_fight.play(fight, m_canvas->Find("ImageFight")) : m_fight.stop();
    if (rallies != m_rally.isPlaying()) {
        m_rally.stop();
        if (rallies) m_rally.add(gathering, m_canvas->Find("ImageRally"));
        if (rallies) m_rally.add(ring, m_canvas->Find("ImageRallyFloorRing"));
    }
    m_canvas->Show("ImageFlag", !m_isCamp || guild);
    m_canvas->SetPicture("ImageFlag", war().GetTyConsoritiaFlagRes(fort->holder));
    if (m_isCamp) m_canvas->SetText("LabelName", guild ? text(guild->name) : "");
    const TerritoryFortInfo3* seen = war().GetCheckFortInfo(m_fort);
    m_canvas->Show("InfoCanvas", seen && !seen->attackers);
    m_canvas->Show("FightInfoCanvas", seen && seen->attackers);
    if (!seen) return;
    m_canvas->SetText("InfoCanvas.NumLabel", std::to_string(seen->holders));
    m_canvas->SetText("FightInfoCanvas.AtkLabel", std::to_string(seen->attackers));
    m_canvas->SetText("FightInfoCanvas.DefLabel", std::to_string(seen->holders));
}

// --- Roads

Ty_UI_FortLine::Ty_UI_FortLine(BaseFrame* frame, D_Canvas* place, const T_Ty_FortLineData& line)
    : m_from(line.from), m_to(line.to) {
    auto* stone = frame->get<D_Image>("NodeCanvas.ImageLineNode");
    for (size_t i = 0; i < line.points.size(); ++i) {
        auto* image = static_cast<D_Image*>(stone->Clone());
        image->setVisible(true);
        image->SetSizeMode(SizeFit);
        image->SetImage(dark);
        placeByFoot(image, {0.5f, 0.5f});
        image->setPosition(scaled(line.points[i]));
        place->Append(image, formatText("%d_%d_%d", m_from, m_to, int(i)));
        m_images.push_back(image);
        const Point at = scaled(line.points[i]);
        m_distance.push_back(
            i ? m_distance.back() + std::hypot(at.x - m_points.back().x, at.y - m_points.back().y) : 0.f);
        m_points.push_back(at);
    }
    m_lit.assign(m_images.size(), 0);
}

void Ty_UI_FortLine::refresh() {
    const float length = m_distance.empty() ? 0 : m_distance.back();
    std::vector<uint8_t> lit(m_images.size(), 0);
    for (int lineup = 0; lineup < ConsortiaTerritoryMgr::Lineups; ++lineup) {
        const std::vector<uint8_t>& path = war().GetReservePath(lineup);
        for (size_t i = 1; i < path.size(); ++i)
            if (joins(path[i - 1], path[i])) std::ranges::fill(lit, uint8_t(1));
        const TerritoryLineup* troop = war().GetTerritoryLineup(lineup);
        if (!troop || !war().IsTerritoryLineupMoving(lineup) || !joins(troop->fort, troop->target)) continue;
        const float covered = length * coveredPart(war().GetTeamMoveTime(lineup));
        for (size_t i = 0; i < lit.size(); ++i)
            lit[i] |= troop->fort == m_from ? m_distance[i] >= covered : m_distance[i] <= length - covered;
    }
    for (size_t i = 0; i < lit.size(); ++i)
        if (lit[i] != m_lit[i]) m_images[i]->SetImage(lit[i] ? light : dark);
    m_lit = std::move(lit);
}

Point Ty_UI_FortLine::pointAt(int from, float part) const {
    if (m_points.size() < 2) return m_points.empty() ? Point{} : m_points.front();
    const float length = m_distance.back(), at = length * (from == m_from ? part : 1 - part);
    size_t next = 1;
    while (next + 1 < m_points.size() && m_distance[next] < at) ++next;
    const float segment = m_distance[next] - m_distance[next - 1];
    const float share = segment > 0 ? std::clamp((at - m_distance[next - 1]) / segment, 0.f, 1.f) : 1.f;
    const Point a = m_points[next - 1], b = m_points[next];
    return {a.x + (b.x - a.x) * share, a.y + (b.y - a.y) * share};
}

// --- Line-ups

Ty_UI_Troop::Ty_UI_Troop(BaseFrame* frame, D_Canvas* place, const char* looks, const std::string& id) {
    m_canvas = static_cast<D_Canvas*>(frame->get<D_Canvas>(std::string("NodeCanvas.") + looks)->Clone());
    placeByFoot(m_canvas, {0.5f, 0});
    place->Append(m_canvas, id);
    hide();
}

void Ty_UI_Troop::setName(const std::string& name) {
    for (const char* state : {"CanvasRun", "CanvasRest"})
        m_canvas->SetText(std::string(state) + ".LabelNum", name);
}

void Ty_UI_Troop::hide() { m_canvas->setVisible(false); }

void Ty_UI_Troop::update(float seconds, const TerritoryLineup& troop, float secondsLeft, Point beside,
                         const std::list<Ty_UI_Fort>& forts, const std::vector<Ty_UI_FortLine>& lines) {
    const bool runs = secondsLeft > 0;
    m_canvas->setVisible(true);
    m_canvas->Show("CanvasRun", runs);
    m_canvas->Show("CanvasRest", !runs);
    if (!runs) {
        const int place = troop.moveTime ? troop.target : troop.fort;
        for (const Ty_UI_Fort& fort : forts)
            if (fort.fort() == place) m_canvas->setPosition(fort.canvas()->getPosition() + scaled(beside));
        return;
    }
    const auto road = std::ranges::find_if(
        lines, [&](const Ty_UI_FortLine& line) { return line.joins(troop.fort, troop.target); });
    if (road == lines.end()) return;
    const Point before = m_canvas->getPosition(), now = road->pointAt(troop.fort, coveredPart(secondsLeft));
    m_canvas->setPosition(now);
    constexpr float aStep = 0.15f;
    constexpr int pictures = 6;
    auto* role = m_canvas->Find<D_Image>("CanvasRun.ImgRole");
    if (now.x != before.x) role->setScaleX(now.x < before.x ? -1 : 1);
    if ((m_step -= seconds) > 0) return;
    m_step = aStep;
    role->SetImage(formatText("ui/res/territory/00%d.png", m_picture + 1));
    m_picture = (m_picture + 1) % pictures;
}
