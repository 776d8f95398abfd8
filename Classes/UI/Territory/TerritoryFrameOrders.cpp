// The menu of a fort on the map of the war for territory: which line-ups can go there, the call to the guild,
// and the fight that can be watched.
#include <algorithm>
#include <utility>

#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/UI/Territory/TerritoryFrame.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "engine/scene/Director.h"

using engine::Point;
using War = ConsortiaTerritoryMgr;

namespace {

enum : uint32_t { TextNoWay = 101022, TextHasChanged = 992766 };

War& war() { return *War::Instance(); }

}  // namespace

TerritoryFrame::Operator_Error TerritoryFrame::_reconfirmOperatorTeamStatus(int lineup,
                                                                            std::vector<uint8_t>& path) {
    path.clear();
    const TerritoryLineup* troop = war().GetTerritoryLineup(lineup);
    if (!troop || war().IsTerritoryLineupFighting(lineup)) return NotOffered;
    // A marching line-up has to arrive at its target first: the path begins there.
    const bool marches = war().IsTerritoryLineupMoving(lineup);
    const int from = marches ? troop->target : troop->fort;
    if (from == m_fort) return NotOffered;
    if (!war().IsNeighbourFortCanGoTo(m_fort)) return CannotEnter;
    if (marches) {
        const TerritoryFort* target = war().GetTerritoryFort(from);
        if (!target) return NotOffered;
        const bool hasToFight = target->isFought && war().GetLineupStatus(lineup) == War::Marches;
        if (!war().isOwn(from) || hasToFight) return NoWay;
    }
    // The path can end at another guild's fort, but not pass through it.
    const bool isOwn = war().isOwn(m_fort);
    if (!isOwn) m_graph.DredgeFort(m_fort);
    m_graph.StartSearch(from, m_fort);
    if (!isOwn) m_graph.BlockFort(m_fort);
    path = m_graph.GetPathList();
    return path.empty() ? NoWay : NoError;
}

void TerritoryFrame::_fortClick(int id) {
    refreshMap();
    _hideOperatorBtn();
    const T_Ty_FortData* fort = war().map().fort(id);
    const TerritoryFort* state = war().GetTerritoryFort(id);
    const Ty_UI_Fort* widget = m_widgets.fort(id);
    if (!fort || !state || !widget) return;
    const bool isCamp = fort->type == T_Ty_FortData::Camp;
    if (isCamp && !war().isOwn(id)) return;
    m_fort = id;
    FortMenu::Offers offers;
    std::vector<uint8_t> path;
    for (int i = 0; i < War::Lineups; ++i) {
        const Operator_Error error = _reconfirmOperatorTeamStatus(i, path);
        offers[size_t(i)] = {.shown = error != NotOffered, .grey = error != NoError};
    }
    offers[FortMenu::Rally].shown = !isCamp && War::IsHaveTyRallyQualification();
    offers[FortMenu::Watch].shown = !isCamp && state->isFought;
    m_menu.open(menuPlace(widget->canvas()->getPosition()), offers);
}

// Returns the middle of the menu: the fort, but far enough from the map's edges. If a part of the menu isn't
// in sight there, moves the map.
Point TerritoryFrame::menuPlace(Point fort) {
    constexpr float seconds = 0.2f;
    const auto* menu = m_map->content()->Find<D_Canvas>("CanvasOperate");
    const engine::Size map = m_map->getViewContentSize(), window = engine::Director::winSize();
    const Point half{float(menu->Width()) / 2, float(menu->Height()) / 2};
    const Point place{std::clamp(fort.x, half.x, std::max(half.x, map.width - half.x)),
                      std::clamp(fort.y, half.y, std::max(half.y, map.height - half.y))};
    const Point low = m_map->content()->toWorld(place - half);
    const Point high = m_map->content()->toWorld(place + half);
    if (low.x < 0 || low.y < 0 || high.x > window.width || high.y > window.height)
        m_map->CameraMoveTo(place, seconds);
    return place;
}

void TerritoryFrame::_hideOperatorBtn() {
    m_fort = 0;
    m_menu.close();
}

// Closes the menu if its fort has changed, since what it offers may be wrong now.
void TerritoryFrame::RespTerritoryUpdateFort(int fort) {
    if (fort != m_fort) return;
    _hideOperatorBtn();
    say(TextHasChanged);
}

void TerritoryFrame::_optClick(int button) {
    if (button == FortMenu::Rally)
        war().MyRequestTerritoryRally(m_fort);
    else if (button == FortMenu::Watch)
        war().MyRequestTerritoryWatch(m_fort);
    else
        _optTeamMenu(button);
    _hideOperatorBtn();
}

void TerritoryFrame::_optTeamMenu(int lineup) {
    std::vector<uint8_t> path;
    switch (_reconfirmOperatorTeamStatus(lineup, path)) {
        case CannotEnter: return say(War::TextOthersFight);
        case NoWay: return say(TextNoWay);
        case NotOffered: return;
        case NoError: break;
    }
    const int next = path[1];  // `path` begins where the line-up is, and `m_fort` is another fort
    war().SetReservePath(lineup, std::move(path));
    // A marching line-up follows the new path when it arrives.
    if (war().GetLineupStatus(lineup) != War::Marches) war().MyRequestTerritoryMove(lineup, next);
}
