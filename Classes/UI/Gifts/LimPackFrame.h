// All limited packs, which are offered for some hours: their names at the left, and the ways to buy the
// chosen one.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
struct TriggerGiftSubInfo;

class LimPackFrame : public FormBase, public Refreshable {
public:
    LimPackFrame() : FormBase("LimPack.xml") {}
    static LimPackFrame* Instance() { return single<LimPackFrame>(); }

    void Refresh() override;
    void RefreshBtn();  // called when the player has paid or cancelled the payment
    void Update();      // shows the time that is left for the chosen pack

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void _selItem(int gift);  // shows the pack with this id
    void _btnClick(const TriggerGiftSubInfo& option, D_Canvas* row);

    D_ListBox *m_packs = nullptr, *m_options = nullptr;
    int m_gift = -1;  // id of the chosen pack; -1: none yet
};
