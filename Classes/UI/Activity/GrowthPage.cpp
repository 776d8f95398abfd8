#include "Classes/UI/Activity/GrowthPage.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Player/FindHero.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/HelpFrame.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

enum : uint32_t {
    TextNothingLeft = 31793,
    TextOpen = 34391,
    TextAboutTalents = 37054,
    TextTriesSandTable = 34830,
    TextTriesLeague = 34831
};
// States that the server sends in place of a number of tries: whether the Great Grumble is awake, and that
// there is no championship.
enum { GrumbleAwake = 1, ChampionshipRests = 255 };
bool isState(int name, int tries) {
    return name == Texts::GreatGrumble || (name == Texts::Champions && tries == ChampionshipRests);
}

int power() { return int(GetMainPlayer()->GetBattlePower()); }

const std::vector<T_GuideHelpTypeInfo>& groups() { return homeTables().GetGuideHelpTypes(); }

// Whether the player's battle power is still too low for the last entry that needs a certain power.
bool isBeginner() {
    int32_t last = 0;
    for (const T_GuideHelpTypeInfo& group : groups())
        for (const T_GuideHelpInfo& entry : group.entries)
            if (entry.Ability) last = entry.Ability;
    return power() < last;
}

std::map<uint32_t, std::function<bool()>>& conditions() {
    static std::map<uint32_t, std::function<bool()>> all;
    return all;
}

std::vector<int> readyNow() {
    std::vector<int> names;
    for (const auto& [name, isReady] : conditions())
        if (isReady()) names.push_back(name);
    return names;
}

// The hero whom an entry's screen shows; null if it shows none, or none fits.
const Hero* heroFor(int name) {
    constexpr int starsForVerses = 5;
    const auto fights = [](const Hero& hero) { return hero.fights(); };
    switch (name) {
        case Texts::PromoteHero: return findHero([](const Hero& hero) { return hero.IsCanPromotionOnly(); });
        case Texts::AwakenHero: return findHero([](const Hero& hero) { return hero.IsCanAwake(); });
        case Texts::HeroSkill: return findHero(fights);
        case Texts::HeroVerses:
            return findHero([&](const Hero& hero) {
                return fights(hero) && hero.GetHeroInfo()->Star >= starsForVerses &&
                       gearTables().GetPosyLevelInfo(uint8_t(hero.GetPosyLvl() + 1));
            });
        default: return nullptr;
    }
}

// Whether an entry is shown to a player with this battle power.
bool suits(const T_GuideHelpInfo& entry) {
    if (!entry.Ability) return true;
    return entry.group == ForBeginners ? power() <= entry.Ability : power() >= entry.Ability;
}

}  // namespace

void GrowthPage::readyWhen(uint32_t name, std::function<bool()> isReady) {
    conditions()[name] = std::move(isReady);
}

void GrowthPage::attach(CashRewardFrame& screen) {
    m_screen = &screen;
    m_menu = screen.get<D_ListBox>("CanvasMain_2.CanvasLeft.MenuListBox");
    m_list = screen.get<D_ListBox>("CanvasMain_2.CanvasList.ListBox");
    m_tip.attach(screen.get<D_Canvas>("CanvasMain_2.CanvasPop"));
    onTap(
        screen.get("FrameBkgCanvs"), &screen, [this] { m_tip.hide(); }, Silent);
    screen.setText("CanvasMain_2.NullInfoCanvs.TipLabel", GetTextInfo(TextNothingLeft));
}

void GrowthPage::screenOpens(bool anew) {
    if (anew) m_tries.clear();
    RequestBattleNum();
}

void GrowthPage::open() {
    m_tip.hide();
    m_group = FirstGroup;
}

void GrowthPage::refresh() {
    showMenu();
    showGroup(m_group);
}

// --- Groups

void GrowthPage::turnTo(int group) {
    m_tip.hide();
    m_group = group;
    refresh();
    m_list->AdjustViewAtIndex(0);
}

void GrowthPage::showMenu() {
    std::vector<T_GuideHelpTypeInfo> shown = groups();
    std::erase_if(shown, [](const auto& group) { return group.ID == ForBeginners && !isBeginner(); });
    buildInPlace(m_menu, int(shown.size()));
    for (int i = 0; i < m_menu->Count(); ++i) {
        const T_GuideHelpTypeInfo& group = shown[size_t(i)];
        auto* entry = m_menu->Data(i)->Find<D_Canvas>("ItemCanvas");
        entry->SetText("Label", uint32_t(group.Name));
        entry->SetPicture(
            "Img", group.ID == m_group ? "ui/res/button/btn_177_79_sel.png" : "ui/res/button/btn_177_79.png");
        entry->Show("ImgNew", isMarked(group));
        onTap(entry, m_screen, [this, id = group.ID] { turnTo(id); });
    }
}

void GrowthPage::showGroup(int wanted) {
    m_screen->show("CanvasMain_2.NullInfoCanvs", wanted == ForBeginners && !isBeginner());
    const std::vector<int> ready = wanted == ReadyNow ? readyNow() : std::vector<int>();
    std::vector<Shown> shown;
    for (int name : ready)
        if (const auto* entry = homeTables().GetGuideHelpInfoByCommentID(ReadyNow, name))
            shown.push_back({.entry = entry, .isReady = true});
    for (const T_GuideHelpTypeInfo& group : groups()) {
        if (group.ID != wanted) continue;
        for (const T_GuideHelpInfo& entry : group.entries)
            if (suits(entry) && !std::count(ready.begin(), ready.end(), entry.CommentID))
                shown.push_back({.entry = &entry, .isReady = false});
    }
    if (shown != m_shown) m_tip.hide();  // its row may have moved
    m_shown = shown;
    buildInPlace(m_list, int(shown.size()));
    for (int i = 0; i < m_list->Count(); ++i)
        showEntry(m_list->Data(i)->Find<D_Canvas>("ItemCanvas"), *shown[size_t(i)].entry,
                  shown[size_t(i)].isReady);
}

void GrowthPage::showEntry(D_Canvas* item, const T_GuideHelpInfo& entry, bool isReady) {
    if (showGuideEntry(item, entry, m_screen, [this, &entry] { go(entry); })) showTries(item, entry);
    // `HelpFrame` uses the same id for an entry named "Skill". Here the entry is about talents.
    const bool isTalents = entry.CommentID == Texts::HeroSkill;
    if (isTalents) item->SetText("LabelName", Texts::Talent);
    item->SetText("TipLabel", isReady ? GetTextInfo(uint32_t(entry.CommentID3)) : "");
    D_Control *name = item->Find("LabelName"), *tip = item->Find("TipLabel");
    const float line = float(tip->Height());
    if (isReady && entry.Awards.empty()) name->setPositionY(name->getPositionY() + line / 2);
    tip->setPositionY(name->getPositionY() - line);
    D_Control* picture = item->Find("IconCanvs");
    const uint32_t about = isTalents ? uint32_t(TextAboutTalents) : uint32_t(entry.CommentID1);
    onTap(
        picture, m_screen, [=, this] { m_tip.toggle(picture, about); }, Silent);
}

// --- Tries that are left today

void GrowthPage::Server_RespBattleNum(const MSG_RESP_PLAYERBATTLENUMINFO& m) {
    m_tries = triesLeft(m);
    m_tries.insert({{Texts::League, m.league},
                    {Texts::SandTable, m.sandTable},
                    {Texts::GreatGrumble, m.worldBoss},
                    {Texts::Champions, m.championship}});
    if (m_screen) m_screen->Refresh();
}

void GrowthPage::showTries(D_Canvas* item, const T_GuideHelpInfo& entry) const {
    const auto found = m_tries.find(entry.CommentID);
    if (found == m_tries.end()) return;
    const int name = found->first, left = found->second;
    item->Show("NumCanvas");
    if (isState(name, left)) {
        const bool isOpen = name == Texts::GreatGrumble && left == GrumbleAwake;
        item->SetText("NumCanvas.Label", isOpen ? TextOpen : Texts::MoreToCome);
        item->SetText("NumCanvas.Num", "");
        return;
    }
    // The other entries have the label that `showGuideEntry` sets.
    if (name == Texts::League) item->SetText("NumCanvas.Label", TextTriesLeague);
    if (name == Texts::SandTable) item->SetText("NumCanvas.Label", TextTriesSandTable);
    item->SetText("NumCanvas.Num", std::to_string(left));
}

bool GrowthPage::hasTries(const T_GuideHelpInfo& entry) const {
    const auto tries = m_tries.find(entry.CommentID);
    return tries != m_tries.end() && !isState(tries->first, tries->second) && tries->second > 0;
}

bool GrowthPage::isMarked(const T_GuideHelpTypeInfo& group) const {
    if (group.ID == ReadyNow) return !readyNow().empty();
    if (group.ID == ForBeginners) return false;
    return std::ranges::any_of(
        group.entries, [this](const T_GuideHelpInfo& entry) { return suits(entry) && hasTries(entry); });
}

bool GrowthPage::hasNews() const {
    return std::ranges::any_of(groups(),
                               [this](const T_GuideHelpTypeInfo& group) { return isMarked(group); });
}

void GrowthPage::go(const T_GuideHelpInfo& entry) {
    m_tip.hide();
    // A running guide lets the player choose the hero himself.
    const bool guided =
        entry.CommentID == Texts::PromoteHero && StepManager::Instance()->IsRunning(Guide::HeroDevour);
    const Hero* hero = guided ? nullptr : heroFor(entry.CommentID);
    // If no hero fits an entry about talents or verses, the entry leads to the screen with all heroes
    // instead.
    const bool isForNobody =
        !hero && (entry.CommentID == Texts::HeroSkill || entry.CommentID == Texts::HeroVerses);
    Shortcuts::go(From::Growth, isForNobody ? int(Texts::PromoteHero) : entry.CommentID,
                  {.hero = hero ? uint32_t(hero->GetID()) : 0}, m_screen);
}

void InstallGrowthPage() {
    Screens::add("HelpFrame", [] { return HelpFrame::Instance(); });
    auto made = std::make_unique<GrowthPage>();
    Messages::on<MSG_RESP_PLAYERBATTLENUMINFO>([page = made.get()](auto& m) {
        HelpFrame::Instance()->Server_RespBattleNum(m);
        page->Server_RespBattleNum(m);
    });
    CashRewardFrame::add(GrowthGuideTab, std::move(made));
    Shortcuts::on("HeroFrame::ShowHeroPosy, his", [](const ScreenTarget& target) {
        HeroFrame::Instance()->ShowHeroPosy(GetMainPlayer()->GetHeroById(target.hero));
        return true;
    });
    Shortcuts::on("Player_HeroFate::GotoHeroFate", [](const ScreenTarget&) {
        Player_HeroFate* fates = Player_HeroFate::Instance();
        fates->GotoHeroFate(fates->GetCanActiveHeroFate());
        return true;
    });
    Shortcuts::on("Player_HeroFate::GotoHeroFateUpgrade", [](const ScreenTarget&) {
        Player_HeroFate* fates = Player_HeroFate::Instance();
        fates->GotoHeroFateUpgrade(fates->GetCanUpgradeHeroFate());
        return true;
    });
    GrowthPage::readyWhen(Texts::PromoteHero, [] { return heroFor(Texts::PromoteHero); });
    GrowthPage::readyWhen(Texts::AwakenHero, [] { return heroFor(Texts::AwakenHero); });
    GrowthPage::readyWhen(Texts::RingBell, [] { return GetMainPlayer()->IsHeroRecruitFree(); });
}
