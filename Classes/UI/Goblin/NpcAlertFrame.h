// The goblins' window (the game's texts call them pedlars): shows their offers, of which the player chooses
// one, or the reward of one who has finished.
#pragma once

#include <array>

#include "Classes/UI/Base/FormBase.h"

class Goblin;

class NpcAlertFrame : public FormBase {
public:
    enum E_NpcAlertFrame { Choose = 0, Receive = 1 };

    NpcAlertFrame() : FormBase("NpcAlert.xml") {}
    static NpcAlertFrame* Instance() { return single<NpcAlertFrame>(); }

    // `Choose` shows the offers of all free goblins, `Receive` the reward of `goblin`. If that is null,
    // `Receive` does nothing.
    void Show(E_NpcAlertFrame kind, const Goblin* goblin = nullptr);
    void Show() override { FormBase::Show(); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void showOffers();
    void showReward(const Goblin& goblin);
    void select(D_Control* offer);
    void _createBuildClick(D_Control*);  // lets the chosen goblin stay
    void _normalClick(D_Control*);       // takes the reward
    void _mulripleClick(D_Control*);     // takes the reward twice, for sparks

    E_NpcAlertFrame m_kind = Choose;
    int m_goblin = -1;  // id of the chosen goblin, or of the one whose reward is shown; -1: none
    D_Canvas *m_build = nullptr, *m_receive = nullptr;  // the pages for `Choose` and `Receive`
    std::array<D_Canvas*, 5> m_offers{};                // their tags are the goblins' ids
};
