// The window of a chest on the Sand Table: three boxes, which the player opens for blue ink. The price
// depends on how many are open.
#pragma once

#include "Classes/Net/NetCenter/SandTableRecords.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"

class ST_StreasureChestFrame : public FormBase, public Refreshable {
public:
    ST_StreasureChestFrame() : FormBase("ST_TreasureChest.xml") {}
    static ST_StreasureChestFrame* Instance() { return single<ST_StreasureChestFrame>(); }

    // Shows how long the chest stays. When that time is over, closes the window, unless all boxes are open.
    void Update();
    // Called with the server's answer: opens the box, or gives the ink back.
    void UpdateChest(const MSG_RESP_CHESTOPEN& opened);
    // Requests a box, by its number from 0, and takes its price, without further questions.
    void BuyItem(int box);
    // Shows the player's ink and the price.
    void showInk();
    void Refresh() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    void showBox(int box);
    // Shows the price of the next box, which depends on how many are open. Requested boxes count as open.
    void showPrices();
    void buy(int box);           // as `BuyItem`, if the player has a free place in his bag and enough ink
    void present(int box);       // shows what was in a box that has just opened
    void showDetails(int item);  // explains what was in a box

    uint32_t m_price = 0;                    // price of the next box, whichever the player chooses
    int m_requested = 0;                     // boxes that were requested, but haven't opened yet
    uint32_t m_paid[ChestInfo::Boxes] = {};  // ink paid for each box, until the answer arrives
    InnerPop m_details;
    Effects m_shine[ChestInfo::Boxes];
};
