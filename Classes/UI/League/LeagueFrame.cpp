#include "Classes/UI/League/LeagueFrame.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/League/League.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/LeagueMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Dungeons/NodeMap.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextHeroes = 44202,
    TextReward = 44206,
    TextFallen = 44209,
    TextTip = 44215,
    TextRanks = 44216,
    TextTop = 44217,
    TextBegunAnew = 44219
};
// Paths of the pages and of parts of them. The line-up's page belongs to the tab with the towns.
const std::string TownsPage = "CanvsMain.CanvasPage_1", LineupPage = "CanvsMain.CanvasPage_1_2",
                  RanksPage = "CanvsMain.CanvasPage_2";
const std::string UnderTowns = TownsPage + ".ButtomCanvas.", OverHeroes = LineupPage + ".CanvsTop.",
                  BesideHeroes = OverHeroes + "CanvasRight.", OwnRow = RanksPage + ".LeagueInfoCanvs.";

}  // namespace

void LeagueFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) {
        if (tab != m_tabs.selected()) _setFrameTab(tab);
    });
    // Each column of the list has three slots, "HeroCanvs_1" to "HeroCanvs_3". Sorted by these names, the slots
    // are filled line by line.
    constexpr int lines = 3;
    auto slots =
        HeroPicker::slotsOf(get<D_ListBox>(OverHeroes + "SelectedListBox"), League::MostHeroes, lines);
    std::ranges::stable_sort(slots, std::less{}, &D_Canvas::GetName);
    m_heroes.attach(
        this,
        {.list = LineupPage + ".CanvsBottom.HeroListBox", .filter = LineupPage + ".FilterCanvs.FilterBtn"},
        slots,
        {.limit = League::MostHeroes,
         .oneOfAFamily = false,
         .inOrder = true,
         .refused = [](const Hero& hero) { return hero.fallenInLeague ? uint32_t(TextFallen) : 0u; }});
    m_heroes.onChanged([this] { refreshChosen(); });
    m_guardian.attach(get(BesideHeroes + "CanvasProtector"));
    m_ranks.attach(this, RanksPage, EntranceLeague, [](int page) { RequestPlayerRank(page, RankLeague); });
    m_ranks.pager().keepArrowsEnabled();
    // `buildTowns` copies these pieces, which stay hidden themselves.
    for (const char* piece : {"CanvasItemNode", "MapBkgCanvas", "ImageLineNode"})
        show(TownsPage + '.' + piece, false);

    onClick(UnderTowns + "SelectHero", [this] {
        if (checkStagesLeft()) showHeroes(true);
    });
    onClick(UnderTowns + "Reset", [this] { AlertFrame::Instance()->Show(AlertResetLeague, {}, this); });
    onClick("BackImg", [this] { showHeroes(false); });
    onClick("HelpImg", [this] { NormalHelpFrame::Instance()->Show(this, HelpLeague); });
    onClick(BesideHeroes + "CanvasStart", [this] {
        if (!checkStagesLeft()) return;
        m_heroes.save(LocalLeague);
        League::AttackLeague(League::NextTown);
    });
    for (const std::string& icon : {BesideHeroes + "CanvasItem1.Img", BesideHeroes + "CanvasItem2.Img",
                                    OwnRow + "SwordImg", OwnRow + "CupImg"})
        onClick(icon, &LeagueFrame::_IconClick);
}

void LeagueFrame::_setText() {
    FormBase::_setText();
    SetTitle("");
    m_tabs.setText(Towns, Texts::League);
    m_tabs.setText(Ranks, TextRanks);
    setText(UnderTowns + "SelectHero.Label", Texts::WhoGoesAlong);
    setText(UnderTowns + "LabelTip", TextTip);
    setText(BesideHeroes + "RewardLabel", TextReward);
    setText(BesideHeroes + "CanvasStart.Label", Texts::FightNow);
    setText(OverHeroes + "HeroLabelTag", TextHeroes);
    setText(OwnRow + "TipLabel", Texts::ClimbHigher);
}

void LeagueFrame::_initData() {
    FormBase::_initData();
    m_ranksAsked = false;
    m_heroes.open(League::lineup());
    setText(OwnRow + "PowerLabel", std::to_string(GetMainPlayer()->GetBattlePower()));
    setText(OwnRow + "PointsLabel", std::to_string(GetMainPlayer()->leaguePoints));
    show(OwnRow + "RankLabel", false);
    _initListBoxBattle();
    _setFrameTab(Towns);
}

void LeagueFrame::_setFrameTab(int tab) {
    m_tabs.select(tab);
    show(RanksPage, tab == Ranks);
    showHeroes(false);
    if (tab == Towns) return;
    show(TownsPage, false);
    if (!std::exchange(m_ranksAsked, true)) m_ranks.open();
}

bool LeagueFrame::checkStagesLeft() const {
    const bool areLeft = League::stage() <= League::Stages;
    if (!areLeft) say(TextTop);
    return areLeft;
}

// --- The towns

void LeagueFrame::_reflashPageOneResetBtn() {
    const int erasers = CItemMgr::Instance()->GetItemNumByID(LeagueEraser);
    setText(UnderTowns + "Reset.Label", nameAndCount(GetTextInfo(Texts::StartAgain), erasers));
    enable(UnderTowns + "Reset", erasers > 0);
}

// The towns' ids are the numbers of their stages, from 1.
static const NodeMap& townMap() {
    static const NodeMap map = NodeMap::load("League_Data.xml");
    return map;
}
static std::string nameOf(const NodeMap::Road& road, size_t stone) {
    return formatText("%d_%d_%d", road.from, road.to, int(stone));
}

void LeagueFrame::buildTowns(D_Canvas& ground) {
    const auto copy = [&](const char* piece, const std::string& name) {
        auto* canvas = static_cast<D_Canvas*>(get<D_Canvas>(TownsPage + '.' + piece)->Clone());
        ground.Append(canvas, name);
        canvas->setVisible(true);
        return canvas;
    };
    copy("MapBkgCanvas", "MapBkg")->setPosition(0, 0);
    const auto* like = get<D_Image>(TownsPage + ".ImageLineNode");
    for (const NodeMap::Road& road : townMap().roads)
        for (size_t i = 0; i < road.stones.size(); ++i) {
            auto* stone = makeControl<D_Image>(float(like->Width()), float(like->Height()));
            stone->SetSizeMode(like->GetSizeMode());
            ground.Append(stone, nameOf(road, i));
        }
    for (const NodeMap::Place& place : townMap().places) {
        D_Canvas* town = copy("CanvasItemNode", std::to_string(place.id));
        town->setTag(place.id);
        town->SetText("LabelNum", town->GetName());
    }
}

void LeagueFrame::_initListBoxBattle() {
    enum { Ahead = 1, Now = 2, Passed = 3 };  // numbers in the names of the pictures
    auto* list = get<D_ListBox>(TownsPage + ".ListBoxSub");
    if (!list->Count()) {
        D_Canvas* row = list->Append();
        if (!row) return;
        buildTowns(*row);
    }
    D_Canvas* ground = list->Data(0);
    // The picture is mirrored when the player changes to a language that is read from right to left.
    ground->Find("MapBkg.Img")->copyRotation(get(TownsPage + ".MapBkgCanvas.Img"));
    const int stage = League::stage();
    for (const NodeMap::Road& road : townMap().roads)
        for (size_t i = 0; i < road.stones.size(); ++i) {
            D_Control* stone = ground->Find(nameOf(road, i));
            stone->setPosition(xFromStart(stone, uiScaled(road.stones[i].x)), uiScaled(road.stones[i].y));
            ground->SetPicture(stone->GetName(), stage < road.from ? "ui/res/dunge/lock_path.png"
                                                                   : "ui/res/dunge/unlock_path.png");
        }
    for (const NodeMap::Place& place : townMap().places) {
        const std::string name = std::to_string(place.id);
        D_Control* town = ground->Find(name);
        // `place.at` is a point in the town's picture, 45 from its start and 75 from its lower edge.
        town->setPosition(xFromStart(town, uiScaled(place.at.x - 45)), uiScaled(place.at.y - 75));
        const int look = place.id < stage ? Passed : place.id == stage ? Now : Ahead;
        ground->SetPicture(name + ".ImageTown", formatText("ui/res/League/town%d_%d.png", place.id, look));
        ground->SetPicture(name + ".ImageFlag", formatText("ui/res/League/flag_%d.png", look));
    }
}

void LeagueFrame::OnRespLeagueReset(const MSG_RESP_LEAGUE_RESET& message) {
    if (message.refused) return say(Texts::NoneInBag);
    GetMainPlayer()->leagueWins = 0;
    GetMainPlayer()->leagueAttempts = LeagueSearchesADay;
    League::ResetLeagueHeroDeathState();
    if (IsShow()) {
        _initListBoxBattle();
        _reflashPageOneResetBtn();
    }
    say(TextBegunAnew);
}

// --- Choosing the heroes

void LeagueFrame::showHeroes(bool shown) {
    show(TownsPage, !shown);
    show(LineupPage, shown);
    show("BackImg", shown);
    show("HelpImg", !shown);
    _reflashPageOneResetBtn();
    if (!shown) return;
    // Removes heroes who have died since they were chosen.
    for (const Hero* hero : m_heroes.heroes())
        if (hero->fallenInLeague) m_heroes.toggle(uint32_t(hero->GetID()));
    setText(BesideHeroes + "CanvasItem1.LabelNum", std::to_string(League::GetLeagueRewardIntegral()));
    setText(BesideHeroes + "CanvasItem2.LabelNum", std::to_string(League::GetLeagueRewardHonor()));
    m_heroes.refresh();  // other heroes may have been revived
}

void LeagueFrame::refreshChosen() {
    const std::vector<const Hero*> heroes = m_heroes.heroes();
    setText(OverHeroes + "HeroLabel", formatText("(%d/%d)", int(heroes.size()), League::MostHeroes));
    enable(BesideHeroes + "CanvasStart", !heroes.empty());
    m_guardian.show(heroes, StateLeague);
}

void LeagueFrame::Close(bool animated) {
    if (layout()) m_heroes.save(LocalLeague);
    FormBase::Close(animated);
}

// --- The ranking

void LeagueFrame::AppendItem(const MSG_RESP_RANKINFO& page) {
    if (!layout()) return;
    std::vector<RankedPlayer> players;
    for (const auto& entry : Message::entries(page.entries, page.count))
        players.push_back({.userId = entry.user,
                           .name = text(entry.name),
                           .guild = text(entry.guild),
                           .banner = entry.guildMark});
    m_ranks.show(page.page, page.total, players, [&](D_Canvas* row, int i) {
        row->SetText("PowerLabel", std::to_string(page.entries[i].battlePower()));
        row->SetText("LeagueLabel", std::to_string(page.entries[i].leaguePoints()));
        row->SetText("PointsLabel", "");
    });
    const bool isRanked = page.ownRank >= 1;
    setText(OwnRow + "RankLabel", std::to_string(page.ownRank));
    show(OwnRow + "RankLabel", isRanked);
    show(OwnRow + "TipLabel", !isRanked);
}
