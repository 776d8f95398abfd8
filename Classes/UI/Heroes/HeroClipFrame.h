// Here the player gets heroes for keepsakes: he chooses one from four shelves, and how many.
#pragma once

#include "Classes/UI/Base/CountStepper.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;

class HeroClipFrame : public FormBase, public Refreshable {
public:
    HeroClipFrame() : FormBase("heroClip.xml") {}
    static HeroClipFrame* Instance() { return single<HeroClipFrame>(); }

    // The back button leads to `caller`.
    void Show(FormBase* caller);
    void ShowType(int group);  // number of the shelf, from 0
    void ShowFor(const ScreenTarget& target) override;
    void RespHeroClipExchange();
    void UpdateHeroClip();
    void Refresh() override { UpdateHeroClip(); }
    void GuideExchange();  // called by the guide: chooses the first hero of the first shelf

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    using FormBase::Show;
    void _updateTag(int group);
    void showPrices();
    void flip(D_Canvas* card, bool toSkill) const;
    bool hasRoom(uint16_t kind);
    void choose(uint16_t kind);
    void confirm();

    int m_group = 0;
    uint16_t m_kind = 0;  // the chosen hero
    D_ListBox* m_heroes = nullptr;
    InnerPop m_pop;
    CountStepper m_count;
    Effects m_effect;
};
