#include "Classes/UI/Heroes/HeroDevourPage.h"

#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/HeroBookLessons.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int LearnedSound = 903, LearnedEffect = 10;
enum : uint32_t { TextQuickAdd = 34263, TextNobodyToAdd = 34278, TextGoneForGood = 991303 };

// The pictures of a portrait.
constexpr const char* portrait[] = {"IconImg", "HeadBkImg", "AwakeImg", "StarImg", "TopLevelImg"};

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

const Hero* HeroDevourPage::pupil() const { return ownHero(m_pupil); }

void HeroDevourPage::attach(FormBase* frame, Effects* effects, std::function<void()> books) {
    m_frame = frame;
    m_effects = effects;
    m_page = frame->get<D_Canvas>("HeroDevourCanvs");
    m_desk = m_page->Find<D_ListBox>("InfoCanvs.DevourListBox");
    m_teachers = m_page->Find<D_ListBox>("ChoiceCanvs.HeroListBox");
    auto* info = m_page->Find<D_Canvas>("InfoCanvs");
    onTap(info->Find("UpgradeCanvs"), frame, [this] { teach(); });
    onTap(info->Find("QuickAddCanvs"), frame, [this] { quickAdd(); });
    const std::pair<const char*, uint32_t> texts[] = {
        {"UpgradeCanvs.Label", Texts::Improve}, {"QuickAddCanvs.Label", TextQuickAdd},
        {"HeroAdd.Label", Texts::Heroes},       {"PropsAdd.Label", Texts::Books},
        {"GoneTip", TextGoneForGood},           {"FateLvlTip", Texts::FateHelps}};
    for (auto [label, text] : texts) info->SetText(label, text);
    m_page->SetText("ChoiceCanvs.Empty.Label", TextNobodyToAdd);
    onTap(info->Find("HeroAdd"), frame, [] {});  // this tab is already open
    onTap(info->Find("PropsAdd"), frame, [this, books] {
        if (pupil()) books();
    });
}

void HeroDevourPage::hide() {
    m_page->setVisible(false);
    m_shown.runs = false;
}

void HeroDevourPage::show(uint32_t pupil) {
    m_pupil = pupil;
    m_page->setVisible(true);
    m_shown.runs = false;
    m_desk->Build(int(m_chosen.slots.size()));
    for (int i = 0; i < m_desk->Count(); ++i) {
        D_Control* slot = m_desk->Data(i)->Find("ItemCanvs");
        onTap(slot, m_frame, [this, slot] { release(uint32_t(slot->getTag())); });
    }
    m_chosen = {};
    _devour_setCurHeroInfo(true);
}

void HeroDevourPage::_devour_setCurHeroInfo(bool initial) {
    const Hero* pupil = this->pupil();
    if (!pupil || !pupil->GetHeroInfo()) return;
    showPortrait(m_page->Find<D_Canvas>("InfoCanvs.HeroCanvs"), *pupil);
    showTeachers(*pupil);
    showSkill(*pupil);
    if (initial) {
        m_shown.show(*pupil);
    } else {
        m_shown.runs = true;
        AudioManager::Instance()->PlayEffect(LearnedSound);
    }
    showChosen();
}

void HeroDevourPage::showTeachers(const Hero& pupil) {
    const std::vector<const Hero*> teachers = teachersOf(&pupil);
    m_teachers->Build(int(teachers.size()));
    m_page->Show("ChoiceCanvs.Empty", teachers.empty());
    for (int i = 0; i < m_teachers->Count(); ++i) {
        const Hero& teacher = *teachers[size_t(i)];
        auto* cell = m_teachers->Data(i)->Find<D_Canvas>("HeroCanvs");
        cell->setTag(teacher.GetID());
        // `choose` plays the sound, unless it refuses the teacher.
        onTap(
            cell, m_frame, [this, cell] { choose(uint32_t(cell->getTag())); }, Silent);
        showPortrait(cell, teacher);
        cell->Find<D_Label>("ExpLabel")->SetText(formatText("+%d", knowledge(*teacher.GetHeroInfo(), pupil)));
    }
}

void HeroDevourPage::showSkill(const Hero& pupil) {
    const T_HeroInfo& kind = *pupil.GetHeroInfo();
    auto* info = m_page->Find<D_Canvas>("InfoCanvs");
    if (const T_SkillInfo* skill =
            skillTables().GetSkillInfo(uint16_t(kind.Skill1), uint8_t(pupil.GetSkillLvl()))) {
        auto* lesson = info->Find<D_Canvas>("SkillCanvs");
        lesson->Find<D_Image>("SkillImg")->SetImage(skill->Icon);
        lesson->Find<D_Label>("SkillName")->SetTextId(uint32_t(skill->NameId));
        const int fromFate = pupil.GetSkillLvlAll() - pupil.GetSkillLvl();
        lesson->Find<D_Label>("FateAddLvLabel")->SetText(fromFate > 0 ? formatText("+%d", fromFate) : "");
    }
    const bool learnedAll = pupil.GetSkillLvl() >= HeroSkillLevels(kind.Id);
    info->Show("GoneTip", !learnedAll);
    info->Show("FateLvlTip", learnedAll && Player_HeroFate::hasLevelsLeft(pupil));
}

void HeroDevourPage::update() {
    const Hero* pupil = m_shown.runs ? this->pupil() : nullptr;
    if (!pupil) return;
    m_shown.step(*pupil);
    showChosen();
}

void HeroDevourPage::refresh() {
    m_chosen.dropMissing();
    const Hero* pupil = this->pupil();
    if (!pupil) return;
    const bool learned = m_shown.isBehind(*pupil);
    _devour_setCurHeroInfo(!learned);
    if (learned) m_effects->add(LearnedEffect, m_page->Find("InfoCanvs.SkillCanvs.SkillImg"));
}

int HeroDevourPage::pendingSkillExp() const {
    int sum = 0;
    for (uint32_t id : m_chosen.slots)
        if (const Hero* teacher = ownHero(id)) sum += knowledge(*teacher->GetHeroInfo(), *pupil());
    return sum;
}

void HeroDevourPage::showChosen() {
    const Hero& pupil = *this->pupil();
    size_t taken = 0;
    for (int i = 0; i < m_desk->Count(); ++i) {
        auto* slot = m_desk->Data(i)->Find<D_Canvas>("ItemCanvs");
        const Hero* teacher = ownHero(m_chosen.slots[size_t(i)]);
        // An empty slot only shows its background.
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
        const bool chosen = m_chosen.has(uint32_t(cell->getTag()));
        setGray(cell, chosen);
        left += !chosen;
    }
    showGain(pupil);

    auto* info = m_page->Find<D_Canvas>("InfoCanvs");
    const bool learns = pupil.GetSkillLvl() < HeroSkillLevels(pupil.GetBaseID());
    enableButton(info->Find<D_Canvas>("UpgradeCanvs"), learns && taken > 0);
    enableButton(info->Find<D_Canvas>("QuickAddCanvs"), learns && taken < m_chosen.slots.size() && left > 0);
}

void HeroDevourPage::showGain(const Hero& pupil) {
    const int pending = pendingSkillExp(), maximum = m_shown.bar.maximum;
    const int now = m_shown.bar.value, after = now + pending;
    auto* lesson = m_page->Find<D_Canvas>("InfoCanvs.SkillCanvs");
    showBar(lesson, "ProCreate", {std::min(now, maximum), maximum});
    showBar(lesson, "ProCreateAdd", {std::min(after, maximum), maximum});
    lesson->Find<D_Label>("ExpAddNumLabel")->SetText(formatText("+%d", pending));
    lesson->Find<D_Label>("ExpNumLabel")->SetText(formatText("%d/%d", after, maximum));
    lesson->Find<D_Label>("SkillLvl")
        ->SetText(formatText("%d/%d", m_shown.level, HeroSkillLevels(pupil.GetBaseID())));
}

// --- Choosing

void HeroDevourPage::choose(uint32_t id) {
    if (!toggle(id)) return;
    AudioManager::Instance()->PlayEffect(Tap);
    showChosen();
}

bool HeroDevourPage::toggle(uint32_t id) {
    const Hero* pupil = this->pupil();
    if (!pupil || !ownHero(id)) return false;
    const uint16_t kind = pupil->GetBaseID();
    const int reached =
        heroTables().GetHeroSkillLevel(kind, pupil->GetSkillExp() + uint32_t(pendingSkillExp()));
    if (reached >= HeroSkillLevels(kind)) {
        say(Texts::CantLearnMore);
        return false;
    }
    m_chosen.toggle(id);
    return true;
}

void HeroDevourPage::release(uint32_t id) {
    if (m_shown.runs || !id) return;  // an empty slot has no id
    m_chosen.toggle(id);
    showChosen();
}

void HeroDevourPage::quickAdd() {
    const std::vector<uint32_t> found = m_chosen.suggest(m_teachers);
    bool hasAdded = false;
    for (uint32_t id : found) hasAdded |= toggle(id);
    if (hasAdded) showChosen();
    if (found.empty() && m_teachers->Count()) say(TextNobodyToAdd);
}

// --- Giving the lesson

void HeroDevourPage::teach() {
    const std::string precious = preciousAmong(m_chosen.slots);
    if (precious.empty()) return DevourHeros();
    m_frame->Close();
    AlertFrame::Instance()->Show(AlertTeachersPrecious);
    AlertFrame::Instance()->SetNote(precious);  // names the precious heroes, since their page is closed now
}

void HeroDevourPage::DevourHeros() {
    const std::vector<uint32_t> teachers = m_chosen.ids();
    if (teachers.empty() || !pupil()) return;
    m_chosen = {};
    RequestUpgradeHero(m_pupil, teachers);
    showChosen();
}
