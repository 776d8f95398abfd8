#include "Classes/UI/Heroes/HeroTalentPanel.h"

#include <algorithm>
#include <cmath>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Modes.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TalentSkill.h"
#include "Classes/Data/TalentTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Heroes/HeroTalentRefreshFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextNeedsSkin = 2002,
    TextHasNoSkins = 2003,
    TextOpened = 2004,
    TextTip = 34368,
    TextSkinIsBorrowed = 119013
};
constexpr int ExchangeEffect = 198, ArrivalEffects[] = {199, 200};

// Moves a talent to the other slot in a curve.
FiniteAction* fly(const D_Canvas& from, Point to, float distance, float degrees, float scale) {
    const Point begin = from.getPosition();
    const float bend = std::cos(degrees * 3.14159f / 180);
    const auto control = [&](float part) {
        const float y = begin.y + (to.y - begin.y) * part;
        return Point{begin.x + distance + bend * y, y};
    };
    constexpr float seconds = 0.3f;
    return Together::create({BezierTo::create(seconds, control(0.25f), control(0.5f), to),
                             ScaleTo::create(seconds, scale, scale)});
}

}  // namespace

const Hero* HeroTalentPanel::hero() const { return GetMainPlayer()->GetHeroById(m_hero); }

HeroTalentPanel::SlotState HeroTalentPanel::secondSlot(const Hero& hero) {
    if (hero.talent2) return HasTalent;
    const int mark = hero.GetHeroInfo()->Mark;
    if (!heroSkinTables().HasHeroSkin(mark)) return NoSkins;
    const auto skins = GetMainPlayer()->GetHeroSkinDataAll(mark);
    if (std::any_of(skins.begin(), skins.end(), [](const auto& skin) { return !skin.lent; })) return CanOpen;
    return skins.empty() ? NoneOwned : OnlyLent;
}

void HeroTalentPanel::attach(FormBase* frame, D_Canvas* panel, D_Canvas* selector) {
    m_frame = frame;
    m_panel = panel;
    m_selector = selector;
    const char* names[] = {"CanvasFristTalent", "CanvasSecondTalent"};
    for (size_t i = 0; i < 2; ++i) {
        Slot& talent = m_slots[i];
        talent.slot = panel->Find<D_Canvas>(names[i]);
        talent.flying = panel->Find<D_Canvas>(std::string(names[i]) + "Action");
        talent.home = talent.flying;
        onTap(talent.slot, frame, [this, i] { activate(m_slots[i].state); });
    }
    for (const char* name : {"RefreshCanvs", "SmallRefreshCanvs", "UpgradeCanvs"}) {
        const bool raises = name == std::string("UpgradeCanvs");
        auto* button = panel->Find<D_Canvas>(name);
        onTap(button, frame, [this, raises] {
            if (!m_lock.isTaken())
                HeroTalentRefreshFrame::Instance()->Show(m_hero,
                                                         raises ? TalentUpgradeTab : TalentRefreshTab);
        });
        button->SetText("RefreshLabel", raises ? Texts::Upgrade : Texts::Change);
    }
}

void HeroTalentPanel::show(const Hero& hero) {
    m_hero = uint32_t(hero.GetID());
    _resetSkillActionCanvas();
    const T_SkillInfo* skill = skillTables().GetSkillInfo(hero.GetTalentSkillId());
    auto* icon = m_selector->Find<D_Image>("IconImg");
    if (skill)
        icon->SetImage(skill->Icon);
    else
        icon->ClearImage();
    m_selector->SetText("SkillLvl", skill ? levelText(skill->Lvl) : "");
    const auto text = [&](const char* label, int32_t id) {
        m_panel->SetText(label, skill ? GetTextInfo(uint32_t(id)) : "");
    };
    text("NameLabel", skill ? skill->NameId : 0);
    text("CommentLabel", skill ? skill->TextId : 0);
    text("TipLabel", TextTip);
    if (!hero.talent2) m_panel->SetText("TipLabel", "");  // there is no second talent to exchange
    const bool canUpgrade = talentTables().GetTalentUpgradeInfo(hero.GetTalentID());
    m_panel->Show("RefreshCanvs", !canUpgrade);
    m_panel->Show("SmallRefreshCanvs", canUpgrade);
    m_panel->Show("UpgradeCanvs", canUpgrade);

    _HeroInfo_ReflashTalentSkillImg(m_slots[0], hero.GetTalentID(), HasTalent);
    const bool precious = hero.GetHeroInfo()->Quality >= QualityPurple;
    m_slots[1].slot->setVisible(precious);
    m_panel->Show("CanvasChangeClew", precious);
    if (precious) _HeroInfo_ReflashTalentSkillImg(m_slots[1], hero.talent2, secondSlot(hero));
}

void HeroTalentPanel::_HeroInfo_ReflashTalentSkillImg(Slot& shown, uint16_t talent, SlotState state) {
    shown.state = state;
    D_Canvas* slot = shown.slot;
    auto* hint = slot->Find<D_Image>("LockedClewImg");
    hint->stopActions();
    hint->setColor({255, 255, 255});
    slot->Find("SelBg")->setVisible(&shown == &m_slots[0]);
    const T_SkillInfo* skill = skillOfTalent(talent);
    auto* icon = slot->Find<D_Image>("IconImg");
    icon->setVisible(skill);
    if (skill)
        icon->SetImage(skill->Icon);
    else
        icon->ClearImage();
    auto* level = slot->Find<D_Label>("SkillLvl");
    level->setVisible(skill);
    if (skill) level->SetText(levelText(skill->Lvl));
    slot->Find("LockedImg")->setVisible(!skill);
    hint->setVisible(!skill && state == CanOpen);
    if (!hint->isVisible()) return;
    constexpr int darker = -100;
    auto* pulse = TintBy::create(0.8f, darker, darker, darker);
    hint->run(RepeatForever::create(Sequence::create({pulse, pulse->reverse()})));
}

// --- Taps on the slots

void HeroTalentPanel::activate(SlotState state) {
    if (m_lock.isTaken() || !hero()) return;
    const auto ask = [this](E_TalentSkill kind) {
        m_lock.ask([=, this] { return RequestActiveTalentSkill(m_hero, kind); });
    };
    switch (state) {
        case HasTalent: return ask(TalentExchange);
        case CanOpen: return ask(TalentOpenSecond);
        case NoneOwned: return say(TextNeedsSkin);
        case OnlyLent: return say(TextSkinIsBorrowed);
        case NoSkins: return say(TextHasNoSkins);
    }
}

void HeroTalentPanel::RespActiveTalent(int kind) {
    if (!hero()) return;
    show(*hero());
    if (kind == TalentExchange) _excuteChangeTalentSkillAction();
    if (kind == TalentOpenSecond) say(TextOpened);
}

// --- Exchanging the two talents

void HeroTalentPanel::_excuteChangeTalentSkillAction() {
    const Hero* hero = this->hero();
    const auto play = [this](int effect, D_Control* control) { m_effects.add(effect, control); };
    play(ExchangeEffect, m_panel->Find("CanvasChangeClew"));
    // Each talent flies from its old slot to its new one.
    const uint16_t before[] = {hero->talent2, hero->GetTalentID()};
    for (size_t i = 0; i < 2; ++i) {
        Slot &talent = m_slots[i], &other = m_slots[1 - i];
        talent.slot->setVisible(false);
        talent.flying->setVisible(true);
        if (const T_SkillInfo* skill = skillOfTalent(before[i]))
            talent.flying->Find<D_Image>("IconImg")->SetImage(skill->Icon);
        const Size size = talent.flying->getContentSize(), there = other.flying->getContentSize();
        const Point to = other.home.at() + Point{there.width - size.width, there.height - size.height} * 0.5f;
        FiniteAction* flight = i == 0 ? fly(*talent.flying, to, 5, 60, there.width / size.width)
                                      : fly(*talent.flying, to, -5, -120, there.width / size.width);
        const auto arrived = [this, play, i] {
            if (i == 0)
                for (int effect : ArrivalEffects) play(effect, m_slots[1].flying);
        };
        // Both flights end in the same frame; the last one resets the slots.
        const auto over = [this, i] {
            if (i == 1) _resetSkillActionCanvas();
        };
        talent.flying->run(Sequence::create({flight, Call::create(bind(m_frame, arrived)),
                                             Delay::create(0.5f), Call::create(bind(m_frame, over))}));
    }
}

void HeroTalentPanel::_resetSkillActionCanvas() {
    m_effects.stop();
    const Hero* hero = this->hero();
    const bool precious = hero && hero->GetHeroInfo() && hero->GetHeroInfo()->Quality >= QualityPurple;
    for (size_t i = 0; i < 2; ++i) {
        D_Canvas* flying = m_slots[i].flying;
        flying->stopActions();
        flying->setVisible(false);
        flying->setScale(1);
        flying->setPosition(m_slots[i].home);
        m_slots[i].slot->setVisible(i == 0 || precious);
    }
}
