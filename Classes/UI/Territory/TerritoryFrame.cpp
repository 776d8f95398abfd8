#include "Classes/UI/Territory/TerritoryFrame.h"

#include <algorithm>

#include "Classes/Data/ShortTexts.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Platform/base/Alerts.h"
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
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"

using engine::formatText;
using War = ConsortiaTerritoryMgr;

namespace {

enum : uint32_t { TextLeave = 992750 };
constexpr float CountPause = 5, LightEvery = 0.25f;  // seconds
// These buttons are hidden while the menu of a fort is open.
constexpr const char* buttons[] = {"HelpCanvas", "HomeCanvas", "TeamCanvas", "RankCanvas", "FortCheckCanvas"};

War& war() { return *War::Instance(); }

}  // namespace

// --- The screen

void TerritoryFrame::Show() {
    if (GameFrame* city = GameFrame::Instance()) city->Close();
    Screens::close("CD_MainFrame");
    if (Alerts::shownKind() == AlertTerritoryWar) Alerts::close();  // the player has opened the map himself
    BaseFrame::Show();
    ChatFrame::Instance()->Show();
}

void TerritoryFrame::ShowFrame() {
    BaseFrame::ShowFrame();
    if (!IsShow()) return;
    m_drawnChanges = -1;
    if (GameFrame* city = GameFrame::Instance()) city->Close();
    ChatFrame::Instance()->Show();
}

void TerritoryFrame::Close(bool animated) {
    const bool wasShown = IsShow();
    BaseFrame::Close(animated);
    if (!wasShown) return;
    ChatFrame::Instance()->Close();
    InviteFriendFrame::Instance()->ReSetAll();
    if (!GetMainPlayer()->IsLogined()) return;
    const int state = GameLogic::Instance()->GetState();
    if (GameFrame* city = GameFrame::Instance(); city && state == StateMainCity) {
        city->Show();
        city->RefreshTipBtn(GameFrame::AtOnce);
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
    show("NodeCanvas", false);  // contains the templates of `TerritoryWidgets`
    m_menu.attach(
        this, m_map->content()->Find<D_Canvas>("CanvasOperate"), [this](int button) { _optClick(button); },
        [this](bool open) {
            for (const char* button : buttons) show(button, !open);
            if (D_Frame* chat = ChatFrame::Instance()->layout()) chat->SetVisible(!open);
        });
    const auto closeMenu = [this](D_Control*) { _hideOperatorBtn(); };
    m_map->content()->Find("MapFrame")->AppendEvent(EvtTouchDown, engine::bind(this, closeMenu));
    onClick("HelpCanvas", [] { EventHelpFrame::Instance()->Show(nullptr, EventHelpTerritory); });
    onClick("HomeCanvas", [this] {
        Close();
        war().ExitTerritory();
    });
    onClick("TeamCanvas", [] {
        if (TerritoryFormationFrame::hasEligibleHero())
            war().GotoTerritoryFormation();
        else
            Alerts::ask(AlertTerritoryWar);
    });
    onClick("RankCanvas", [] { TerritoryRankFrame::Instance()->Show(nullptr); });
    onClick("FortCheckCanvas", [this] { requestLineupCounts(); });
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
    m_untilCount = 0;
    m_names.clear();
    m_namesAsked = false;
    m_drawnChanges = -1;
    refreshMap();
    Update(0);
    CameraMoveToMyCamp();
}

void TerritoryFrame::Update(float seconds) {
    if (!IsShow()) return;
    const int left = std::max(war().roundSecondsLeft(), 0);
    setText("TimeCanvas.LabelRound",
            formatText("%d/%d", std::clamp(war().round(), 1, War::Rounds), War::Rounds));
    setText("TimeCanvas.LabelTime", formatText("%02d:%02d", left / 60, left % 60));
    m_untilCount = std::max(m_untilCount - seconds, 0.f);
    constexpr float almostOne = 0.99f;  // rounds up
    const bool waits = m_untilCount > 0;
    show("FortCheckCanvas.TimeLabel", waits);
    setText("FortCheckCanvas.TimeLabel", secondsText(int(m_untilCount + almostOne)));
    enable("FortCheckCanvas", !waits);
}

void TerritoryFrame::requestLineupCounts() {
    if (m_untilCount > 0) return;
    RequestTerritoryFortInfo();
    m_untilCount = CountPause;
    Update(0);
}

// --- The map

void TerritoryFrame::_initMapUI() {
    const Stronghold& map = war().map();
    if (map.number == m_mapNumber) return;
    m_mapNumber = map.number;
    auto* roads = m_map->content()->Find<D_Canvas>("CanvasLine");
    auto* forts = m_map->content()->Find<D_Canvas>("CanvasFort");
    m_ownTroops.clear();
    m_memberTroops.clear();
    m_widgets = {};
    for (D_Canvas* layer : {roads, forts}) layer->RemoveAll();

    addTiles();
    for (const T_Ty_FortLineData& road : map.lines) m_widgets.roads.emplace_back(this, roads, road);
    for (const T_Ty_FortData& fort : map.forts) {
        m_widgets.forts.emplace_back(this, forts, fort, map.number);
        onTap(m_widgets.forts.back().canvas(), this, [this, id = fort.id] { _fortClick(id); });
    }
    for (int i = 0; i < War::Lineups; ++i)
        m_ownTroops.emplace_back(this, forts, "CanvasTroop", formatText("%d_Troop", i))
            .setName(std::to_string(i + 1));
    m_graph.InitRegionInfo(map);
}

// Covers the map with its pictures, and limits how far the player can zoom out.
void TerritoryFrame::addTiles() {
    constexpr float smallestScale = 0.7f;
    const Stronghold& map = war().map();
    auto* ground = m_map->content()->Find<D_Canvas>("BkMap");
    ground->RemoveAll();
    const engine::Size window = engine::Director::winSize(), content = m_map->getViewContentSize();
    m_map->SetMinScale(
        std::max({window.width / content.width, window.height / content.height, smallestScale}));
    for (int row = 0; row < map.height; ++row)
        for (int column = 0; column < map.width; ++column) {
            const int width = ground->Width() / map.width, height = ground->Height() / map.height;
            auto* tile = makeControl<D_Image>(float(width), float(height));
            tile->SetImage(map.tilePicture(row, column));
            tile->setPosition({float(column * width), float(row * height)});
            ground->Append(tile, formatText("MapBlock%d_%d", row, column));
        }
}

void TerritoryFrame::CameraMoveToMyCamp() {
    constexpr float seconds = 0.5f;
    const TerritoryConsortia* guild = war().GetTyConsortiaByID(uint32_t(Guild::record().guildId));
    const Ty_UI_Fort* camp = guild ? m_widgets.fort(guild->camp) : nullptr;
    if (camp) m_map->CameraMoveTo(camp->canvas()->getPosition(), seconds);
}

void TerritoryFrame::refreshMap() {
    if (m_drawnChanges == war().changes()) return;
    m_drawnChanges = war().changes();
    openOwnRoads();
    for (Ty_UI_Fort& fort : m_widgets.forts) fort.refresh();
    m_untilLight = 0;
}

// Opens the roads between the guild's own forts and closes all others, since a line-up can't pass through
// other guilds' forts.
void TerritoryFrame::openOwnRoads() {
    for (const T_Ty_FortLineData& road : war().map().lines)
        if (war().isOwn(road.from) && war().isOwn(road.to))
            m_graph.DredgeLine(road.from, road.to);
        else
            m_graph.BlockLine(road.from, road.to);
}

void TerritoryFrame::repositionSprite(float seconds) {
    if (!IsShow() || !m_mapNumber) return;
    refreshMap();
    showOwnLineups(seconds);
    showMemberLineups(seconds);
    m_untilLight -= seconds;
    if (m_untilLight > 0) return;
    m_untilLight = LightEvery;
    for (Ty_UI_FortLine& road : m_widgets.roads) road.refresh();
}
