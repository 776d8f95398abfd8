// Lists soldiers whom the barracks have lost in battles, to train them again with a few taps.
#pragma once

#include <map>
#include <vector>

#include "Classes/Logic/Town/LostSoldiers.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_Canvas;
class D_ListBox;

class BarracksAllFrame : public FormBase, public Refreshable {
public:
    BarracksAllFrame() : FormBase("barracksAll.xml") {}
    static BarracksAllFrame* Instance() { return single<BarracksAllFrame>(); }

    void ShowFor(const ScreenTarget&) override { Show(); }
    void RefreshShow();  // the server has refused the order: shows the current losses, nothing chosen
    // The chosen soldiers, grouped by the barracks that have lost them.
    std::vector<SoldierBatchCreate> batch() const;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _initSoldiersByBuilding();
    void Refresh() override;
    void showChosen();
    void showOffered();
    static D_Canvas* showCard(D_ListBox* list, int place, int soldier, const std::string& number);
    void _createSoldierClick(int soldier, int count);
    void _btnCancelSoldierClick(int soldier);
    void _btnAddAllClick();
    void _btnBuyAllClick();
    void enable(const std::string& button, bool on);
    int left(int soldier) const;
    int price() const;  // of all chosen soldiers

    D_ListBox *m_chosen = nullptr, *m_cards = nullptr;
    std::vector<LostSquad> m_lost;
    std::map<int, int> m_lostCounts, m_chosenCounts;  // numbers by kind of soldier
    bool m_held = false;  // a held finger has chosen soldiers, so its release is no tap
};
