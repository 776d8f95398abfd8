// Lessons from others: up to five heroes give one all that they know of his skill, and are gone.
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroHandleFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroTeachers.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int LearnedSound = 903, AskPrecious = 14;
constexpr uint16_t GildedFellow = 504;
enum : uint32_t {
    TextExp = 40075,
    TextSkill = 34662,
    TextTeach = 99,
    TextQuickAdd = 34263,
    TextHeroes = 60123,
    TextBooks = 34667,
    TextFateHelps = 123072,
    TextAtTop = 40078,
    TextNobodyToAdd = 34278,
};
// Ways to better a skill.
enum { ByBooks = 1, ByHeroes = 2 };

constexpr const char* portrait[] = {"IconImg", "HeadBkImg", "AwakeImg", "StarImg", "TopLevelImg"};

// Within his family it counts twice.
int knowledge(const Hero& teacher, const Hero& pupil) {
    const T_HeroInfo& kind = *teacher.GetHeroInfo();
    return kind.Mark == pupil.GetHeroInfo()->Mark ? 2 * kind.Exp : kind.Exp;
}

void showPortrait(D_Canvas* cell, const Hero& hero) {
    cell->Find<D_Label>("LvlLabel")->SetText(levelText(hero.GetLvl()));
    cell->Find<D_Image>("IconImg")->SetImage(hero.GetHeroInfo()->Icon_s);
    SetHeroBkgByHero(cell->Find<D_Image>("HeadBkImg"), &hero);
    ShowHeroStars(cell, &hero);
}

void setGray(D_Canvas* cell, bool gray) {
    for (const char* image : portrait) cell->Find<D_Image>(image)->SetGray(gray);
}

}  // namespace

void HeroFrame::initDevour() {
    find(m_devour, "HeroDevourCanvs");
    find(m_desk, "HeroDevourCanvs.InfoCanvs.DevourListBox");
    find(m_teachers, "HeroDevourCanvs.ChoiceCanvs.HeroListBox");
    onClick("SkillBackImg", &HeroFrame::_clickDevourBackEvt);
    auto* info = m_devour->Find<D_Canvas>("InfoCanvs");
    onClick(info->Find("UpgradeCanvs"), &HeroFrame::_devourClickEvt);
    onClick(info->Find("QuickAddCanvs"), &HeroFrame::_quickAddClickEvt);
    const std::pair<const char*, uint32_t> texts[] = {{"UpgradeCanvs.Label", TextTeach},
                                                      {"QuickAddCanvs.Label", TextQuickAdd},
                                                      {"HeroAdd.Label", TextHeroes},
                                                      {"PropsAdd.Label", TextBooks},
                                                      {"FateLvlTip", TextFateHelps}};
    for (auto [label, text] : texts) info->Find<D_Label>(label)->SetTextId(text);
    for (const char* toggle : {"HeroAdd", "PropsAdd"}) onClick(info->Find(toggle), &HeroFrame::changeClick);
}

void HeroFrame::_showHeroDevour(bool shown) {
    m_devour->setVisible(shown);
    show("SkillBackImg", shown);
    m_filling = false;
    if (!shown) return;
    constexpr uint32_t names[] = {TextExp, TextSkill};
    for (size_t i = 0; i < m_tabs.size(); ++i) {
        m_tabs[i]->setVisible(i < std::size(names));
        if (i < std::size(names)) m_tabs[i]->Find<D_Label>("Label")->SetTextId(names[i]);
    }
    _updateTabs(HandleSkill);
    if (D_Control* title = optional("TitleBkgCanvs")) title->setVisible(false);
    if (m_pTitleLabel) m_pTitleLabel->setVisible(false);
    m_desk->Build(int(m_chosen.size()));
    for (int i = 0; i < m_desk->Count(); ++i)
        onClick(m_desk->Data(i)->Find("ItemCanvs"), &HeroFrame::_clickDevourHeroListEvt);
    m_chosen = {};
    _devour_setCurHeroInfo(true);
}

// At first as he is; after lessons the bar runs there.
void HeroFrame::_devour_setCurHeroInfo(bool initial) {
    const Hero* pupil = hero();
    if (!pupil || !pupil->GetHeroInfo()) return;
    const T_HeroInfo& kind = *pupil->GetHeroInfo();
    auto* info = m_devour->Find<D_Canvas>("InfoCanvs");
    showPortrait(info->Find<D_Canvas>("HeroCanvs"), *pupil);

    const std::vector<const Hero*> teachers = teachersOf(pupil);
    m_teachers->Build(int(teachers.size()));
    for (int i = 0; i < m_teachers->Count(); ++i) {
        auto* cell = m_teachers->Data(i)->Find<D_Canvas>("HeroCanvs");
        cell->setTag(teachers[size_t(i)]->GetID());
        onClick(cell, &HeroFrame::_clickDevourHeroChoiceListEvt, Silent);
        showPortrait(cell, *teachers[size_t(i)]);
        cell->Find<D_Label>("ExpLabel")->SetText(formatText("+%d", knowledge(*teachers[size_t(i)], *pupil)));
    }

    const int most = HeroSkillLevels(kind.Id);
    if (const T_SkillInfo* skill =
            skillTables().GetSkillInfo(uint16_t(kind.Skill1), uint8_t(pupil->GetSkillLvl()))) {
        auto* lesson = info->Find<D_Canvas>("SkillCanvs");
        lesson->Find<D_Image>("SkillImg")->SetImage(skill->Icon);
        lesson->Find<D_Label>("SkillName")->SetTextId(uint32_t(skill->NameId));
        const int more = pupil->GetSkillLvlAll() - pupil->GetSkillLvl();
        lesson->Find<D_Label>("FateAddLvLabel")->SetText(more > 0 ? formatText("+%d", more) : "");
    }
    info->Find("FateLvlTip")
        ->setVisible(pupil->GetSkillLvl() >= most && heroFateTables().GetHeroFateInfo(kind.Mark));
    if (initial) {
        m_shownLevel = pupil->GetSkillLvl();
        m_shownBar = HeroSkillBar(kind.Id, m_shownLevel, pupil->GetSkillExp());
    } else {
        m_filling = true;
        AudioManager::Instance()->PlayEffect(LearnedSound);
    }
    showChosen();
}

// Each level fills in twenty frames.
void HeroFrame::LoadFrame() {
    const Hero* pupil = m_filling ? hero() : nullptr;
    if (!pupil) return;
    const bool rises = m_shownLevel < pupil->GetSkillLvl();
    const int target = rises ? m_shownBar.maximum
                             : HeroSkillBar(pupil->GetBaseID(), m_shownLevel, pupil->GetSkillExp()).value;
    m_shownBar.value = std::min(m_shownBar.value + std::max(m_shownBar.maximum / 20, 1), target);
    if (m_shownBar.value >= target) {
        m_filling = rises;
        if (rises) {
            m_shownBar = HeroSkillBar(pupil->GetBaseID(), ++m_shownLevel, 0);
            if (m_shownLevel < HeroSkillLevels(pupil->GetBaseID())) m_shownBar.value = 0;
        }
    }
    showChosen();
}

void HeroFrame::_refreshDevour() {
    if (!hero()) return ChangeTab(HeroTabList);
    for (uint32_t& id : m_chosen)
        if (!GetMainPlayer()->GetHeroById(id)) id = 0;
    _devour_setCurHeroInfo(false);
    play(10, m_devour->Find("InfoCanvs.SkillCanvs.SkillImg"));
}

int HeroFrame::pendingSkillExp() const {
    int sum = 0;
    for (uint32_t id : m_chosen)
        if (const Hero* teacher = GetMainPlayer()->GetHeroById(id)) sum += knowledge(*teacher, *hero());
    return sum;
}

// The desk, what it adds, and the buttons.
void HeroFrame::showChosen() {
    const Hero& pupil = *hero();
    auto* info = m_devour->Find<D_Canvas>("InfoCanvs");
    size_t taken = 0;
    for (int i = 0; i < m_desk->Count(); ++i) {
        auto* slot = m_desk->Data(i)->Find<D_Canvas>("ItemCanvs");
        const Hero* teacher = GetMainPlayer()->GetHeroById(m_chosen[size_t(i)]);
        for (D_Control* part : slot->controls()) part->setVisible(teacher || part->GetName() == "BkImg");
        slot->setTag(teacher ? teacher->GetID() : 0);
        if (!teacher) continue;
        ++taken;
        slot->Find("BkImg")->setVisible(false);
        showPortrait(slot, *teacher);
    }
    size_t left = 0;
    for (int i = 0; i < m_teachers->Count(); ++i) {
        auto* cell = m_teachers->Data(i)->Find<D_Canvas>("HeroCanvs");
        const bool chosen = isChosen(uint32_t(cell->getTag()));
        setGray(cell, chosen);
        left += !chosen;
    }

    const int pending = pendingSkillExp(), most = HeroSkillLevels(pupil.GetBaseID());
    auto* lesson = info->Find<D_Canvas>("SkillCanvs");
    const auto fill = [&](const char* name, int value) {
        auto* bar = lesson->Find<D_Progress>(name);
        bar->SetMaximum(m_shownBar.maximum);
        bar->SetContentValue(std::min(value, m_shownBar.maximum));
    };
    fill("ProCreate", m_shownBar.value);
    fill("ProCreateAdd", m_shownBar.value + pending);
    lesson->Find<D_Label>("ExpAddNumLabel")->SetText(formatText("+%d", pending));
    lesson->Find<D_Label>("ExpNumLabel")
        ->SetText(formatText("%d/%d", m_shownBar.value + pending, m_shownBar.maximum));
    lesson->Find<D_Label>("SkillLvl")->SetText(formatText("%d/%d", m_shownLevel, most));

    const auto enable = [&](const char* name, bool on) {
        auto* button = info->Find<D_Canvas>(name);
        button->SetTouchEnable(on);
        button->Find<D_Image>("BkgImg")->SetGray(!on);
    };
    enable("UpgradeCanvs", taken > 0 && pupil.GetSkillLvl() < most);
    enable("QuickAddCanvs", taken < m_chosen.size() && left > 0);
}

// --- Choosing

bool HeroFrame::isChosen(uint32_t id) const {
    return id && std::find(m_chosen.begin(), m_chosen.end(), id) != m_chosen.end();
}

void HeroFrame::_clickDevourHeroChoiceListEvt(D_Control* cell) { choose(uint32_t(cell->getTag())); }

void HeroFrame::choose(uint32_t id) {
    const Hero* pupil = hero();
    if (!pupil || !GetMainPlayer()->GetHeroById(id)) return;
    const uint16_t kind = pupil->GetBaseID();
    const int reached =
        heroTables().GetHeroSkillLevel(kind, pupil->GetSkillExp() + uint32_t(pendingSkillExp()));
    if (reached >= HeroSkillLevels(kind)) return say(TextAtTop);
    AudioManager::Instance()->PlayEffect(Tap);
    const auto place = std::find(m_chosen.begin(), m_chosen.end(), isChosen(id) ? id : 0);
    if (place != m_chosen.end()) *place = *place ? 0 : id;
    showChosen();
}

void HeroFrame::_clickDevourHeroListEvt(D_Control* slot) {
    if (m_filling || slot->getTag() < 1) return;
    std::replace(m_chosen.begin(), m_chosen.end(), uint32_t(slot->getTag()), 0u);
    showChosen();
}

// Those whom nobody will miss.
void HeroFrame::_quickAddClickEvt(D_Control*) {
    size_t room = size_t(std::count(m_chosen.begin(), m_chosen.end(), 0u));
    std::vector<uint32_t> found;
    for (int i = 0; i < m_teachers->Count() && found.size() < room; ++i) {
        const auto id = uint32_t(m_teachers->Data(i)->Find("HeroCanvs")->getTag());
        const Hero* teacher = isChosen(id) ? nullptr : GetMainPlayer()->GetHeroById(id);
        if (teacher && teacher->GetLvl() <= 1 &&
            (teacher->GetHeroInfo()->UnFight || teacher->GetHeroInfo()->Quality < 2))
            found.push_back(id);
    }
    for (uint32_t id : found) choose(id);
    if (found.empty() && m_teachers->Count()) say(TextNobodyToAdd);
}

// --- The lesson

void HeroFrame::_devourClickEvt(D_Control*) {
    const bool precious = std::any_of(m_chosen.begin(), m_chosen.end(), [](uint32_t id) {
        const Hero* teacher = GetMainPlayer()->GetHeroById(id);
        return teacher && (teacher->GetLvl() > 1 || teacher->GetSkillLvl() > 1 ||
                           teacher->GetHeroInfo()->Quality == 2 || teacher->GetBaseID() == GildedFellow);
    });
    if (!precious) return DevourHeros();
    Close();
    AlertFrame::Instance()->Show(AskPrecious);
}

void HeroFrame::DevourHeros() {
    std::vector<uint32_t> teachers;
    std::copy_if(m_chosen.begin(), m_chosen.end(), std::back_inserter(teachers),
                 [](uint32_t id) { return id; });
    if (teachers.empty() || !hero()) return;
    m_chosen = {};
    RequestUpgradeHero(m_hero, teachers);
    showChosen();
}

// --- Elsewhere

void HeroFrame::changeClick(D_Control* toggle) {
    if (toggle->getTag() == ByBooks && hero()) HeroHandleFrame::Instance()->goShow(m_hero, HandleSkill);
}

void HeroFrame::_clickDevourBackEvt(D_Control*) {
    BaseFrame* picker = m_return;
    if (!picker) return ChangeTab(HeroTabInfo);
    Close();
    picker->ShowFrame();
}
