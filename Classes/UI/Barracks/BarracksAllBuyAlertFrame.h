// Opens after the player has ordered lost soldiers again, and offers to finish training for sparks.
#pragma once

#include <vector>

#include "Classes/Net/SoldierRecords.h"
#include "Classes/UI/Base/FormBase.h"

class BarracksAllBuyAlertFrame : public FormBase {
public:
    BarracksAllBuyAlertFrame() : FormBase("BarracksAllAlert.xml") {}
    static BarracksAllBuyAlertFrame* Instance() { return single<BarracksAllBuyAlertFrame>(); }

    // Call it before `Show`: finds the barracks in which soldiers can be finished, and the price. Returns false
    // if there is nothing to finish.
    bool isCanShow();
    int price() const { return m_price; }  // in sparks
    // Requests what the window offers. The server takes the price.
    void finishTraining() const;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    std::vector<SoldierBatchCreate> m_barracks;  // without soldiers: the server knows who is in training
    int m_price = 0;
};
