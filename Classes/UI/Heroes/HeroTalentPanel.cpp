#include "Classes/UI/Heroes/HeroTalentPanel.h"

#include <algorithm>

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

// Moves a talent to the other slot in a curve. `side`: 1 bends it to the right, -1 to the left, so that the
// two talents pass each other.
FiniteAction* fly(const D_Canvas& from, Point to, float side, float scale) {
    const Point begin = from.getPosition();
    const auto control = [&](float part) {
        const float y = begin.y + (to.y - begin.y) * part;
        return Point{begin.x + side * (5 + y / 2), y};
    };
    constexpr float seconds = 0.3f;
    return Together::create({BezierTo::create(seconds, control(0.25f), control(0.5f), to),
                             ScaleTo::create(seconds, scale, scale)});
}

void showIcon(D_Image* icon, const T_SkillInfo* skill) {
    if (skill)
        icon->SetImage(skill->Icon);
    else
        icon->ClearImage();
}

// Only precious heroes can have a second talent.
bool hasSecondSlot(const Hero& hero) { return hero.GetHeroInfo()->Quality >= QualityPurple; }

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
    for (size_t i = 0; i < m_slots.size(); ++i) {
        Slot& slot = m_slots[i];
        slot.canvas = panel->Find<D_Canvas>(names[i]);
        slot.flying = panel->Find<D_Canvas>(std::string(names[i]) + "Action");
        slot.home = slot.flying;
        onTap(slot.canvas, frame, [this, i] { tapped(m_slots[i].state); });
    }
    const struct {
        const char* name;
        uint32_t text;
        E_HeroTalentFrameTab opens;
    } buttons[] = {{"RefreshCanvs", Texts::Change, TalentRefreshTab},
                   {"SmallRefreshCanvs", Texts::Change, TalentRefreshTab},
                   {"UpgradeCanvs", Texts::Upgrade, TalentUpgradeTab}};
    for (const auto& [name, text, opens] : buttons) {
        auto* button = panel->Find<D_Canvas>(name);
        button->SetText("RefreshLabel", text);
        onTap(button, frame, [this, tab = opens] {
            if (!m_lock.isTaken()) HeroTalentRefreshFrame::Instance()->Show(m_hero, tab);
        });
    }
}

void HeroTalentPanel::show(const Hero& hero) {
    m_hero = uint32_t(hero.GetID());
    _resetSkillActionCanvas();
    const T_SkillInfo* skill = skillTables().GetSkillInfo(hero.GetTalentSkillId());
    showIcon(m_selector->Find<D_Image>("IconImg"), skill);
    m_selector->SetText("SkillLvl", skill ? levelText(skill->Lvl) : "");
    m_panel->SetText("NameLabel", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    m_panel->SetText("CommentLabel", skill ? GetTextInfo(uint32_t(skill->TextId)) : "");
    const bool canExchange = skill && hero.talent2;
    m_panel->SetText("TipLabel", canExchange ? GetTextInfo(TextTip) : "");
    const bool canUpgrade = talentTables().GetTalentUpgradeInfo(hero.GetTalentID());
    // If the talent can be upgraded, two small buttons take the place of the large one.
    m_panel->Show("RefreshCanvs", !canUpgrade);
    m_panel->Show("SmallRefreshCanvs", canUpgrade);
    m_panel->Show("UpgradeCanvs", canUpgrade);

    _HeroInfo_ReflashTalentSkillImg(Used, hero.GetTalentID(), HasTalent);
    // Without a second slot, the first one is in the middle.
    D_Canvas* used = m_slots[Used].canvas;
    const float middle = (m_panel->getContentSize().width - used->getContentSize().width) / 2;
    used->setPositionX(hasSecondSlot(hero) ? m_slots[Used].home.at().x : middle);
    m_slots[Second].canvas->setVisible(hasSecondSlot(hero));
    m_panel->Show("CanvasChangeClew", hasSecondSlot(hero));
    if (hasSecondSlot(hero)) _HeroInfo_ReflashTalentSkillImg(Second, hero.talent2, secondSlot(hero));
}

void HeroTalentPanel::_HeroInfo_ReflashTalentSkillImg(SlotIndex index, uint16_t talent, SlotState state) {
    m_slots[index].state = state;
    D_Canvas* slot = m_slots[index].canvas;
    auto* hint = slot->Find<D_Image>("LockedClewImg");
    hint->stopActions();
    hint->setColor({255, 255, 255});
    slot->Find("SelBg")->setVisible(index == Used);
    const T_SkillInfo* skill = skillOfTalent(talent);
    auto* icon = slot->Find<D_Image>("IconImg");
    icon->setVisible(skill);
    showIcon(icon, skill);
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

// Exchanges the talents or unlocks the second one, or tells the player what is missing.
void HeroTalentPanel::tapped(SlotState state) {
    if (m_lock.isTaken() || !hero()) return;
    const auto request = [this](E_TalentSkill kind) {
        m_lock.ask([=, this] { return RequestActiveTalentSkill(m_hero, kind); });
    };
    switch (state) {
        case HasTalent: return request(TalentExchange);
        case CanOpen: return request(TalentOpenSecond);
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
    m_effects.add(ExchangeEffect, m_panel->Find("CanvasChangeClew"));
    // The hero already has the talents in their new slots. Each flies there from its old one.
    const uint16_t oldTalents[] = {hero->talent2, hero->GetTalentID()};  // by `SlotIndex`
    for (const SlotIndex index : {Used, Second}) {
        Slot &old = m_slots[index], &other = m_slots[index == Used ? Second : Used];
        old.canvas->setVisible(false);
        old.flying->setVisible(true);
        if (const T_SkillInfo* skill = skillOfTalent(oldTalents[index]))
            old.flying->Find<D_Image>("IconImg")->SetImage(skill->Icon);
        const Size size = old.flying->getContentSize(), there = other.flying->getContentSize();
        const Point to = other.home.at() + Point{there.width - size.width, there.height - size.height} * 0.5f;
        FiniteAction* flight = fly(*old.flying, to, index == Used ? 1 : -1, there.width / size.width);
        // Both flights end in the same frame. The first one plays the effects, the last one resets the slots.
        const auto arrived = [this, index] {
            if (index == Used)
                for (int effect : ArrivalEffects) m_effects.add(effect, m_slots[Second].flying);
        };
        const auto over = [this, index] {
            if (index == Second) _resetSkillActionCanvas();
        };
        old.flying->run(Sequence::create({flight, Call::create(bind(m_frame, arrived)), Delay::create(0.5f),
                                          Call::create(bind(m_frame, over))}));
    }
}

void HeroTalentPanel::_resetSkillActionCanvas() {
    m_effects.stop();
    const Hero* hero = this->hero();
    for (const Slot& slot : m_slots) {
        slot.flying->stopActions();
        slot.flying->setVisible(false);
        slot.flying->setScale(1);
        slot.flying->setPosition(slot.home);
    }
    m_slots[Used].canvas->setVisible(true);
    m_slots[Second].canvas->setVisible(hero && hero->GetHeroInfo() && hasSecondSlot(*hero));
}
