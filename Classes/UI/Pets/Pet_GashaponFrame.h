// The window in which the player draws eggs from behind a door in the Egg Loft's wall, a few each day.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/Refreshable.h"

struct MSG_RESP_PET_GASHAPON;

class Pet_GashaponFrame : public BaseFrame, public Refreshable {
public:
    Pet_GashaponFrame();
    static Pet_GashaponFrame* Instance() { return single<Pet_GashaponFrame>(); }

    void Close(bool animated = false) override;
    void Refresh() override;
    void RespPetGashapon(const MSG_RESP_PET_GASHAPON& message);  // shows the egg that was drawn

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void draw();           // draws an egg, or says why the player can't
    void _updateUI();      // shows how many draws are left
    void _updateEggNum();  // shows how many eggs of each type the player has
    void _showHelp();
    void showSpentSparks();
    void _playDoor(int egg);  // opens the door, behind which is an egg of this type
    void _playEnd();          // closes the door again after a while
    void _closeDoor();
    void showDrawsLeft(bool shown);  // the number of draws left is hidden while the door is open

    InnerPop m_help;
    PagedText m_rules;
    Effects m_door;
};
