// Here the player gets heroes for keepsakes: he chooses one from four shelves, and how many.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
struct T_HeroInfo;

class HeroClipFrame : public FormBase, public Refreshable {
public:
    HeroClipFrame() : FormBase("heroClip.xml") {}
    static HeroClipFrame* Instance() { return single<HeroClipFrame>(); }

    // The back button leads to `caller`.
    void Show(FormBase* caller);
    void ShowType(int shelf);  // counts from 0
    void ShowFor(const ScreenTarget& target) override;
    void RespHeroClipExchange();  // called when a swap for a hero was made or refused
    void UpdateHeroClip();        // called when the player has more or fewer keepsakes
    void Refresh() override { UpdateHeroClip(); }
    void GuideExchange();  // called by the guide: chooses the first hero of the first shelf

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;
    void _updateTag(int shelf);  // opens a shelf
    void showCard(D_Canvas* card, const T_HeroInfo& hero, bool recommended);
    void showPrices();
    static constexpr bool ToFigure = false, ToSkill = true;
    void flip(D_Canvas* card, bool toSkill) const;  // shows the hero's figure, or what his skill does
    // Whether the player has room for the hero; if not, tells him or offers more room.
    bool hasRoom(uint16_t kind);
    void choose(uint16_t kind);  // asks how many heroes of this kind the player wants
    void confirm();

    int m_shelf = 0;
    uint16_t m_kind = 0;  // the chosen hero; 0: none
    D_ListBox* m_heroes = nullptr;
    InnerPop m_pop;  // where the player chooses how many heroes he wants
    CountStepper m_count;
    Effects m_effect;  // effect on the open shelf
};
