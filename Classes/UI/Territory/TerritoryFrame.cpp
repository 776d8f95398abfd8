#include "Classes/UI/Territory/TerritoryFrame.h"

#include <algorithm>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Common/EventHelpFrame.h"
#include "Classes/UI/TeamRooms/InviteFriendFrame.h"
#include "Classes/UI/Territory/TerritoryFormationFrame.h"
#include "Classes/UI/Territory/TerritoryRankFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ScrollView.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"

using engine::formatText;
using War = ConsortiaTerritoryMgr;

namespace {

enum : uint32_t { TextNoWay = 101022, TextLeave = 992750, TextHasChanged = 992766 };
constexpr float CheckEvery = 5, LightEvery = 0.25f;
constexpr float InFront = -26;  // line-ups are drawn this far in front of their fort
constexpr const char* buttons[] = {"HelpCanvas", "HomeCanvas", "TeamCanvas", "RankCanvas", "FortCheckCanvas"};

War& war() { return *War::Instance(); }

bool standsAt(int lineup, int fort) {
    const TerritoryLineup* troop = war().GetTerritoryLineup(lineup);
    return troop && war().GetTeamMoveTime(lineup) <= 0 && troop->fort == fort;
}

}  // namespace

// --- The screen

void TerritoryFrame::Show() {
    if (GameFrame* city = GameFrame::Instance()) city->Close();
    Screens::close("CD_MainFrame", false);
    if (Alerts::shownKind() == AlertTerritoryWar) Alerts::close();  // the player has opened the map himself
    BaseFrame::Show();
    ChatFrame::Instance()->Show();
}

void TerritoryFrame::ShowFrame() {
    BaseFrame::ShowFrame();
    if (!IsShow()) return;
    m_seen = -1;
    if (GameFrame* city = GameFrame::Instance()) city->Close();
    ChatFrame::Instance()->Show();
}

void TerritoryFrame::Close(bool animated) {
    if (!IsShow()) return BaseFrame::Close(animated);
    BaseFrame::Close(animated);
    ChatFrame::Instance()->Close();
    InviteFriendFrame::Instance()->ReSetAll();
    if (!GetMainPlayer()->IsLogined()) return;
    const int state = GameLogic::Instance()->GetState();
    if (GameFrame* city = GameFrame::Instance(); city && state == StateMainCity) {
        city->Show();
        city->RefreshTipBtn(false);
    }
    if (state == StateGuildDomain) Screens::show("CD_MainFrame");
}

// In these states, the war itself decides whether the map opens again.
bool TerritoryFrame::IsNoNeedToStore(int state) const {
    return state == StateTerritory || state == StateTerritoryWatch;
}

void TerritoryFrame::_initUI() {
    BaseFrame::_initUI();
    find(m_map, "MapCanvas");
    show("NodeCanvas", false);
    // While the menu is open, other buttons and the chat are hidden.
    m_menu.attach(
        this, m_map->content()->Find<D_Canvas>("CanvasOperate"), [this](int button) { _optClick(button); },
        [this](bool open) {
            for (const char* button : buttons) show(button, !open);
            if (D_Frame* chat = ChatFrame::Instance()->layout()) chat->SetVisible(!open);
        });
    m_map->content()->Find("MapFrame")->AppendEvent(EvtTouchDown, engine::bind(this, [this](D_Control*) {
                                                        _hideOperatorBtn();
                                                    }));
    onClick("HelpCanvas", [] { EventHelpFrame::Instance()->Show(nullptr, EventHelpTerritory); });
    onClick("HomeCanvas", [this] {
        Close();
        war().ExitTerritory();
    });
    onClick("TeamCanvas", [] {
        TerritoryFormationFrame::hasEligibleHero() ? war().GotoTerritoryFormation()
                                                   : Alerts::ask(AlertTerritoryWar);
    });
    onClick("RankCanvas", [] { TerritoryRankFrame::Instance()->Show(nullptr); });
    onClick("FortCheckCanvas", [this] { checkForts(); });
}

void TerritoryFrame::_setText() {
    BaseFrame::_setText();
    setText("TeamCanvas.Label", Texts::Lineup);
    setText("HomeCanvas.Label", TextLeave);
    auto* menu = m_map->content()->Find<D_Canvas>("CanvasOperate");
    for (int i = 1; i <= War::Lineups; ++i)
        menu->SetText(formatText("TeamCanvs%d.Label", i), std::to_string(i));
}

void TerritoryFrame::_initData() {
    BaseFrame::_initData();
    _initMapUI();
    m_fort = 0;
    m_menu.close(false);
    m_untilCheck = 0;
    m_names.clear();
    m_namesAsked = false;
    m_seen = -1;
    refreshMap();
    Update(0);
    CameraMoveToMyCamp();
}

// --- The map

void TerritoryFrame::_initMapUI() {
    const Stronghold& map = war().map();
    if (map.number == m_mapNumber) return;
    m_mapNumber = map.number;
    auto* ground = m_map->content()->Find<D_Canvas>("BkMap");
    auto* roads = m_map->content()->Find<D_Canvas>("CanvasLine");
    auto* places = m_map->content()->Find<D_Canvas>("CanvasFort");
    m_troops.clear(), m_comrades.clear(), m_forts.clear(), m_lines.clear();
    for (D_Canvas* layer : {ground, roads, places}) layer->RemoveAll();

    const engine::Size window = engine::Director::winSize(), content = m_map->getViewContentSize();
    constexpr float farthest = 0.7f;
    m_map->SetMinScale(std::max({window.width / content.width, window.height / content.height, farthest}));
    for (int i = 0; i < map.width * map.height; ++i) {
        const int row = i / map.width, column = i % map.width;
        const int width = ground->Width() / map.width, height = ground->Height() / map.height;
        auto* tile = makeControl<D_Image>(float(width), float(height));
        tile->SetImage(formatText(map.tileFile, row, column));
        tile->setPosition({float(column * width), float(row * height)});
        ground->Append(tile, formatText("MapBlock%d_%d", row, column));
    }
    for (const T_Ty_FortLineData& line : map.lines) m_lines.emplace_back(this, roads, line);
    for (const T_Ty_FortData& fort : map.forts) {
        m_forts.emplace_back(this, places, fort, map.number);
        onTap(m_forts.back().canvas(), this, [this, id = fort.id] { _fortClick(id); });
    }
    for (int i = 0; i < War::Lineups; ++i)
        m_troops.emplace_back(this, places, "CanvasTroop", formatText("%d_Troop", i))
            .setName(std::to_string(i + 1));
    m_graph.InitRegionInfo(map);
}

void TerritoryFrame::CameraMoveToMyCamp() {
    constexpr float seconds = 0.5f;
    const TerritoryConsortia* guild = war().GetTyConsortiaByID(uint32_t(Guild::record().guildId));
    for (const Ty_UI_Fort& fort : m_forts)
        if (guild && fort.fort() == guild->camp) m_map->CameraMoveTo(fort.canvas()->getPosition(), seconds);
}

void TerritoryFrame::refreshMap() {
    if (m_seen == war().changes()) return;
    m_seen = war().changes();
    limitToOwnRoads();
    for (Ty_UI_Fort& fort : m_forts) fort.refresh();
    m_untilLight = 0;
}

// Opens the roads between the guild's own forts and closes all others, since a line-up can't pass through
// other guilds' forts.
void TerritoryFrame::limitToOwnRoads() {
    for (const T_Ty_FortLineData& line : war().map().lines)
        war().isOwn(line.from) && war().isOwn(line.to) ? m_graph.DredgeLine(line.from, line.to)
                                                       : m_graph.BlockLine(line.from, line.to);
}

void TerritoryFrame::repositionSprite(float seconds) {
    if (!IsShow() || !m_mapNumber) return;
    refreshMap();
    showTroops(seconds);
    showMemberLineups(seconds);
    if ((m_untilLight -= seconds) > 0) return;
    m_untilLight = LightEvery;
    for (Ty_UI_FortLine& line : m_lines) line.refresh();
}

// Draws the player's line-ups: on the road, or beside each other in front of their fort.
void TerritoryFrame::showTroops(float seconds) {
    // How many design units each line-up is to the right of the fort, if one, two or three are there.
    constexpr int places[][War::Lineups] = {{6}, {-22, 22}, {-46, -4, 34}};
    for (int i = 0; i < War::Lineups; ++i) {
        const TerritoryLineup* troop = war().GetTerritoryLineup(i);
        if (!troop || !troop->fort) {
            m_troops[size_t(i)].hide();
            continue;
        }
        int before = 0, all = 0;
        for (int other = 0; other < War::Lineups; ++other)
            if (standsAt(other, troop->fort)) before += other < i, ++all;
        const auto x = float(places[std::max(all, 1) - 1][before]);
        m_troops[size_t(i)].update(seconds, *troop, war().GetTeamMoveTime(i), {x, InFront}, m_forts, m_lines);
    }
}

// Draws the line-ups of other members. At a fort, the first one is in front if none of the player's is there;
// the others are at the fort's sides. Line-ups of the same member at a fort are drawn as one.
void TerritoryFrame::showMemberLineups(float seconds) {
    constexpr float aside = 96, nextRow = 52;
    std::map<int, std::vector<int64_t>> standing;  // the members at each fort
    size_t shown = 0;
    for (const War::MemberLineup& comrade : war().memberLineups()) {
        engine::Point beside{};
        if (comrade.secondsLeft() <= 0) {
            const int fort = comrade.lineup.moveTime ? comrade.lineup.target : comrade.lineup.fort;
            auto& there = standing[fort];
            if (std::ranges::count(there, comrade.userId)) continue;
            const bool isOurs = standsAt(0, fort) || standsAt(1, fort) || standsAt(2, fort);
            const size_t place = there.size() + isOurs;
            beside = {0, InFront};
            if (place) beside = {place % 2 ? -aside : aside, -nextRow * float((place - 1) / 2)};
            there.push_back(comrade.userId);
        }
        if (shown == m_comrades.size())
            m_comrades.emplace_back(this, m_map->content()->Find<D_Canvas>("CanvasFort"), "CanvasComrade",
                                    formatText("%d_Comrade", int(shown)));
        Ty_UI_Troop& troop = m_comrades[shown++];
        troop.setName(nameOf(comrade.userId));
        troop.update(seconds, comrade.lineup, comrade.secondsLeft(), beside, m_forts, m_lines);
    }
    for (; shown < m_comrades.size(); ++shown) m_comrades[shown].hide();
}

// Returns a member's name. If it isn't known yet, returns "", and requests the guild's list of members unless
// the open map has already done so.
std::string TerritoryFrame::nameOf(int64_t userId) {
    const auto known = m_names.find(userId);
    if (known != m_names.end()) return known->second;
    if (!std::exchange(m_namesAsked, true)) RequestConsortiaMember(Guild::record().guildId, 0);
    return "";
}

void TerritoryFrame::setMemberNames(const MSG_RESP_CONSORTIAMEMBER& m) {
    if (!IsShow() || m.guildId != Guild::record().guildId) return;
    const auto members = Message::entries(m.members, m.count);
    for (const auto& member : members) m_names[member.userId] = text(member.name);
    if (!members.empty() && int(m_names.size()) < m.total) RequestConsortiaMember(m.guildId, m.page + 1);
}

void TerritoryFrame::Update(float seconds) {
    if (!IsShow()) return;
    const int left = std::max(war().roundSeconds(), 0);
    setText("TimeCanvas.LabelRound",
            formatText("%d/%d", std::clamp(war().round(), 1, War::Rounds), War::Rounds));
    setText("TimeCanvas.LabelTime", formatText("%02d:%02d", left / 60, left % 60));
    m_untilCheck = std::max(m_untilCheck - seconds, 0.f);
    const bool waits = m_untilCheck > 0;
    show("FortCheckCanvas.TimeLabel", waits);
    setText("FortCheckCanvas.TimeLabel", secondsText(int(m_untilCheck + 0.99f)));
    enable("FortCheckCanvas", !waits);
}

void TerritoryFrame::checkForts() {
    if (m_untilCheck > 0) return;
    RequestTerritoryFortInfo();
    m_untilCheck = CheckEvery;
    Update(0);
}

// --- Sending line-ups

TerritoryFrame::Operator_Error TerritoryFrame::_reconfirmOperatorTeamStatus(int lineup,
                                                                            std::vector<uint8_t>& way) {
    way.clear();
    const TerritoryLineup* troop = war().GetTerritoryLineup(lineup);
    const bool marches = war().IsTerritoryLineupMoving(lineup);
    if (!troop || war().IsTerritoryLineupFighting(lineup)) return NotOffered;
    if ((marches ? troop->target : troop->fort) == m_fort) return NotOffered;
    if (!war().IsNeighbourFortCanGoTo(m_fort)) return CannotEnter;
    int from = troop->fort;
    if (marches) {
        const TerritoryFort* target = war().GetTerritoryFort(troop->target);
        if (!target) return NotOffered;
        if (!war().isOwn(troop->target)) return NoWay;
        if (war().GetLineupStatus(lineup) == War::Marches && target->isFought) return NoWay;
        from = troop->target;
    }
    // The path can end at another guild's fort, but not pass through it.
    const bool own = war().isOwn(m_fort);
    if (!own) m_graph.DredgeFort(m_fort);
    m_graph.StartSearch(from, m_fort);
    if (!own) m_graph.BlockFort(m_fort);
    way = m_graph.GetPathList();
    return way.empty() ? NoWay : NoError;
}

void TerritoryFrame::_fortClick(int id) {
    refreshMap();
    _hideOperatorBtn();
    const T_Ty_FortData* fort = war().map().fort(id);
    const TerritoryFort* state = war().GetTerritoryFort(id);
    const bool isCamp = fort && fort->type == T_Ty_FortData::Camp;
    if (!fort || !state || (isCamp && !war().isOwn(id))) return;
    m_fort = id;
    std::array<FortMenu::Offer, FortMenu::Buttons> offers;
    std::vector<uint8_t> way;
    for (int i = 0; i < War::Lineups; ++i) {
        const Operator_Error error = _reconfirmOperatorTeamStatus(i, way);
        offers[size_t(FortMenu::FirstLineup + i)] = {error != NotOffered, error != NoError};
    }
    offers[FortMenu::Rally].shown = !isCamp && War::IsHaveTyRallyQualification();
    offers[FortMenu::Watch].shown = !isCamp && state->isFought;
    for (const Ty_UI_Fort& widget : m_forts)
        if (widget.fort() == id) m_menu.open(menuPlace(widget.canvas()->getPosition()), offers);
}

// Returns the middle of the menu: the fort, but far enough from the map's edges. If a part of the menu isn't
// in sight there, moves the map.
engine::Point TerritoryFrame::menuPlace(engine::Point fort) {
    constexpr float seconds = 0.2f;
    const auto* menu = m_map->content()->Find<D_Canvas>("CanvasOperate");
    const engine::Size map = m_map->getViewContentSize(), window = engine::Director::winSize();
    const engine::Point half{float(menu->Width()) / 2, float(menu->Height()) / 2};
    const engine::Point place{std::clamp(fort.x, half.x, std::max(half.x, map.width - half.x)),
                              std::clamp(fort.y, half.y, std::max(half.y, map.height - half.y))};
    const engine::Point low = m_map->content()->toWorld(place - half);
    const engine::Point high = m_map->content()->toWorld(place + half);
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

void TerritoryFrame::_optClick(int tag) {
    const int fort = m_fort;
    if (tag < FortMenu::Rally) _optTeamMenu(tag);
    if (tag == FortMenu::Rally) war().MyRequestTerritoryRally(fort);
    if (tag == FortMenu::Watch) war().MyRequestTerritoryWatch(fort);
    _hideOperatorBtn();
}

void TerritoryFrame::_optTeamMenu(int lineup) {
    std::vector<uint8_t> way;
    switch (_reconfirmOperatorTeamStatus(lineup, way)) {
        case CannotEnter: return say(War::TextOthersFight);
        case NoWay: return say(TextNoWay);
        case NotOffered: return;
        case NoError: break;
    }
    if (way.size() < 2) return;
    const int next = way[1];
    war().SetReservePath(lineup, std::move(way));
    // A marching line-up follows the new path when it arrives.
    if (war().GetLineupStatus(lineup) != War::Marches) war().MyRequestTerritoryMove(lineup, next);
}
