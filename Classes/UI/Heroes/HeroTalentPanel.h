// The panel for a hero's talents. Precious heroes have a slot for a second one, which needs a skin of their
// own. A tap exchanges the two.
#pragma once

#include <array>
#include <cstdint>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "engine/base/Geometry.h"

class D_Canvas;
class FormBase;
class Hero;

class HeroTalentPanel {
public:
    // `selector` is the icon that opens the panel.
    void attach(FormBase* frame, D_Canvas* panel, D_Canvas* selector);
    void show(const Hero& hero);
    // Stops the animation, and puts both talents into their slots.
    void _resetSkillActionCanvas();
    // Called when the second talent was unlocked, or the two were exchanged, as `kind` says
    // (`E_TalentSkill`).
    void RespActiveTalent(int kind);
    void forgetRequest() { m_lock.release(); }

private:
    // Whether a slot has a talent; or else why not.
    enum SlotState { NoSkins = 0, CanOpen = 1, NoneOwned = 2, OnlyLent = 3, HasTalent = 4 };
    struct Slot {
        D_Canvas *slot = nullptr, *flying = nullptr;  // `flying`: its picture while talents are exchanged
        LayoutPosition home;
        SlotState state = NoSkins;
    };
    static SlotState secondSlot(const Hero& hero);
    const Hero* hero() const;
    void _HeroInfo_ReflashTalentSkillImg(Slot& slot, uint16_t talent, SlotState state);
    void activate(SlotState state);
    void _excuteChangeTalentSkillAction();

    FormBase* m_frame = nullptr;
    D_Canvas *m_panel = nullptr, *m_selector = nullptr;
    std::array<Slot, 2> m_slots;  // the talent that the hero uses, and the other one
    Effects m_effects;
    RequestLock m_lock{nullptr, RequestLock::Pays};
    uint32_t m_hero = 0;
};
