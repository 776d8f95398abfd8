// The window in which the player gives trained soldiers for a task of the Notice Board.
#pragma once

#include <map>
#include <vector>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;

class DraughtFrame : public FormBase, public Refreshable {
public:
    DraughtFrame() : FormBase("Draught.xml") {}
    static DraughtFrame* Instance() { return single<DraughtFrame>(); }

    void GoShow(uint16_t task);  // does nothing if the task takes no soldiers
    void Refresh() override;
    // Called when the server has taken soldiers out of their barracks.
    void onSoldiersTaken(uint16_t soldier, int count);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    int trained(uint16_t soldier) const;  // without soldiers who were given already
    int worth(uint16_t soldier) const;    // the points of one soldier
    int picked() const;                   // the points of all chosen soldiers
    int32_t roomiestBarracks() const;  // object id of the barracks with the most room; 0: the player has none
    void confirmDraughSoldier(uint16_t soldier);  // chooses one more soldier of this kind
    void confirmCancelSoldier(uint16_t soldier);  // chooses one soldier less
    void donate();
    void buildLists();
    void showSoldiers(D_ListBox* list, int row, uint16_t soldier, int count);

    uint16_t m_task = 0;
    int m_needed = 0, m_progress = 0;  // points that the task needs, and those already given
    std::vector<uint16_t> m_kinds;     // the soldiers that the task takes
    // By kind of soldier: those that are chosen, and those that were given, but are still in their barracks.
    std::map<uint16_t, int> m_picked, m_leaving;
    D_ListBox *m_offer = nullptr, *m_choice = nullptr;  // the player's soldiers, and the chosen ones
};
