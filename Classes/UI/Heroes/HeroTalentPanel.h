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
    // Called when the server has answered, or a hero's page opens: taps on the slots work again.
    void forgetRequest() { m_lock.release(); }

private:
    // Whether a slot has a talent; or else why not.
    enum SlotState {
        NoSkins = 0,    // there are no skins for the hero
        CanOpen = 1,    // the player owns a skin: a tap unlocks a second talent
        NoneOwned = 2,  // the player has none of the hero's skins
        OnlyLent = 3,   // the player has only borrowed skins of the hero
        HasTalent = 4
    };
    struct Slot {
        D_Canvas *canvas = nullptr, *flying = nullptr;  // `flying`: its picture while talents are exchanged
        LayoutPosition home;                            // where `flying` begins
        SlotState state = NoSkins;
    };
    enum SlotIndex { Used = 0, Second = 1 };  // the talent that the hero uses, and the other one
    static SlotState secondSlot(const Hero& hero);
    const Hero* hero() const;
    void _HeroInfo_ReflashTalentSkillImg(SlotIndex index, uint16_t talent, SlotState state);  // fills a slot
    void tapped(SlotState state);
    void _excuteChangeTalentSkillAction();  // lets the two talents fly to each other's slot

    FormBase* m_frame = nullptr;
    D_Canvas *m_panel = nullptr, *m_selector = nullptr;
    std::array<Slot, 2> m_slots;  // by `SlotIndex`
    Effects m_effects;
    RequestLock m_lock{nullptr, RequestLock::Pays};
    uint32_t m_hero = 0;
};
