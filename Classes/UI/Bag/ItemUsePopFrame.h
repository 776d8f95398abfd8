// Asks how many of an item to use, for other screens than the bag.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountStepper.h"

enum E_UseType {
    UsePlainly = 0,
    UseForDungeons = 1,  // adds attempts at dungeons, at most as many as the player lacks
};

class ItemUsePopFrame : public BaseFrame {
public:
    ItemUsePopFrame();
    static ItemUsePopFrame* Instance() { return single<ItemUsePopFrame>(); }

    void UseItem(E_UseType kind, uint16_t item);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using BaseFrame::Show;
    int missingTries() const;  // how many attempts at dungeons the player lacks
    void use();

    E_UseType m_kind = UsePlainly;
    uint16_t m_item = 0;
    CountStepper m_count;
};
