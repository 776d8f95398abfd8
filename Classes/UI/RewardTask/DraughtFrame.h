// Trained soldiers are handed over for a task.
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

    void GoShow(uint16_t task);
    void Refresh() override;
    // The server has taken them out of their yards.
    void onSoldiersTaken(uint16_t soldier, int count);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;
    void _closeClickEvt(D_Control* control) override;

private:
    using FormBase::Show;
    int trained(uint16_t soldier) const;  // without those who are leaving
    int worth(uint16_t soldier) const;    // of one
    int picked() const;                   // what all of them are worth
    int32_t roomiestBarracks() const;
    void confirmDraughSoldier(uint16_t soldier);
    void confirmCancelSoldier(uint16_t soldier);
    void donate();
    void buildLists();
    void show(D_ListBox* list, int row, uint16_t soldier, int count);  // soldier 0: nobody

    uint16_t m_task = 0;
    int m_needed = 0, m_progress = 0;
    std::vector<uint16_t> m_kinds;
    std::map<uint16_t, int> m_picked, m_leaving;  // m_leaving: sent, and not yet answered
    D_ListBox *m_offer = nullptr, *m_choice = nullptr;
};
