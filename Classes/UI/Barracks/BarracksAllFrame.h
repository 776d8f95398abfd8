// Lists soldiers whom the barracks have lost in battles, to train them again with a few taps.
#pragma once

#include <map>
#include <string>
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

    static constexpr uint32_t TextNoLonger = 60538;  // for an order that doesn't fit the losses any more

    // Called when the server has refused an order: shows the current losses, with nothing chosen.
    void RefreshShow();
    // The chosen soldiers, grouped by the barracks that have lost them.
    std::vector<SoldierBatchCreate> batch() const;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _initSoldiersByBuilding();  // reads the losses that can be trained again, and shows a hint
    void Refresh() override;
    void showChosen();
    void showOffered();
    // Shows a kind of soldier in a row of a list. The caller adds what a tap does.
    static D_Canvas* showCard(D_ListBox* list, int row, int soldier, const std::string& label);
    void _createSoldierClick(int soldier);     // chooses one more soldier
    void _btnCancelSoldierClick(int soldier);  // chooses one soldier less
    void _btnAddAllClick();
    void _btnBuyAllClick();
    void enableButton(const std::string& button, bool on);
    int notChosen(int soldier) const;  // how many more can be chosen; below 0 if too many are chosen by now
    int price() const;                 // the price of all chosen soldiers, in dew

    D_ListBox *m_chosenCards = nullptr, *m_offeredCards = nullptr;
    std::vector<LostSquad> m_lost;  // all lost soldiers who fit into the queues, by barracks
    std::map<int, int> m_offeredCounts, m_chosenCounts;  // by kind of soldier
    bool m_held = false;  // a held finger has chosen soldiers, so its release is no tap
};
