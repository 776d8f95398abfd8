#include "Classes/UI/HeroBattle/HeroBattleRanking.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextPlaceAndName = 992301, TextNumber = 994319, TextBattleLevel = 994320 };

// The heroes of the ranking. The list numbers them in this order, from 1 on.
std::vector<uint16_t> rankedHeroes() {
    constexpr bool hard = false;
    return HeroBattle::roster(hard);
}

std::string timeText(uint32_t milliseconds) {
    return formatText("%02d:%02d.%03d", milliseconds / 60'000, milliseconds / 1000 % 60, milliseconds % 1000);
}

std::string backgroundOf(const T_HeroInfo& hero) {
    if (hero.Awake) return "ui/res/hero/hero_bk_org.png";
    constexpr const char* colors[] = {"green", "blue", "purple"};  // by `HeroQuality`
    if (hero.Quality >= std::size(colors)) return {};
    return formatText("ui/res/hero/hero_bk_%s.png", colors[hero.Quality]);
}

}  // namespace

void HeroBattleRanking::attach(FormBase* frame, const std::string& canvas) {
    m_frame = frame;
    m_canvas = frame->get<D_Canvas>(canvas);
    m_heroes = m_canvas->Find<D_ListBox>("ListBoxHero");
    m_levels = m_canvas->Find<D_ListBox>("ListBoxBattleLevel");
    m_ranks = m_canvas->Find<D_ListBox>("InfoBkgCanvs.ListBoxRank");
    m_menu.attach(frame, canvas + ".CanvasMenu", canvas + ".MenuShade", EntranceInvasion,
                  [frame] { frame->Close(); });
}

void HeroBattleRanking::_initPage2() {
    const std::vector<uint16_t> heroes = rankedHeroes();
    if (!m_hero && !heroes.empty()) m_hero = heroes.front();
    showHeroes();
    showLevels();
}

void HeroBattleRanking::choose(uint16_t hero, int level) {
    m_hero = hero;
    m_level = level;
    _initPage2();
    requestRanks();
}

void HeroBattleRanking::showHeroes() {
    const std::vector<uint16_t> heroes = rankedHeroes();
    buildInPlace(m_heroes, int(heroes.size()));
    for (int i = 0; i < m_heroes->Count(); ++i) {
        const uint16_t id = heroes[size_t(i)];
        D_Canvas* item = m_heroes->Data(i);
        const T_HeroInfo* hero = heroTables().GetHeroInfo(id);
        if (!hero) continue;
        item->SetText("LabelHeroId", formatText(GetTextInfo(TextNumber), i + 1));
        item->SetText("LabelHeroName", uint32_t(hero->NameID));
        item->SetPicture("BaseCanvs.ImgHero", hero->Icon_s);
        if (const std::string background = backgroundOf(*hero); !background.empty())
            item->SetPicture("HeroBkg", background);
        item->Show("SelectFrame", id == m_hero);
        item->RemoveAllEvent();
        onTap(item, m_frame, [this, id] { choose(id, m_level); });
    }
}

void HeroBattleRanking::showLevels() {
    buildInPlace(m_levels, HeroBattle::levels());
    for (int i = 0; i < m_levels->Count(); ++i) {
        const int level = i + 1;
        D_Canvas* item = m_levels->Data(i);
        item->SetText("LabelBattleLevel", formatText(GetTextInfo(TextBattleLevel), level));
        item->Show("SelectFrame", level == m_level);
        item->RemoveAllEvent();
        onTap(item, m_frame, [this, level] { choose(m_hero, level); });
    }
}

void HeroBattleRanking::requestRanks() { RequestHeroBattleRank(m_hero, uint16_t(m_level)); }

void HeroBattleRanking::RespHeroBattleRank(const MSG_RESP_HERO_INVADE_RANK& m) {
    if (m.refused || !m_frame || !m_frame->IsShow()) return;
    const std::vector<uint16_t> heroes = rankedHeroes();
    const auto number = std::find(heroes.begin(), heroes.end(), m.hero) - heroes.begin() + 1;
    m_canvas->SetText("InfoBkgCanvs.LabelTop", formatText(GetTextInfo(TextNumber), int(number)));
    constexpr bool toEnd = true;
    m_ranks->RemoveAll();
    int place = 0;
    for (const auto& entry : Message::entries(m.entries, m.count)) {
        D_Canvas* row = m_ranks->Append(toEnd);
        const Person person{entry.userId, text(entry.name)};
        row->SetText("LabelPlayeName", formatText(GetTextInfo(TextPlaceAndName), ++place, person.name));
        row->SetText("LabelTime", timeText(entry.milliseconds));
        row->RemoveAllEvent();
        onTap(row, m_frame, [this, row, person] {
            if (person.userId > 0 && person.userId != GetMainPlayer()->GetUserId())
                m_menu.open(row, person, {PersonVisit});
        });
    }
    m_ranks->AdjustViewAtIndex(0);
}
