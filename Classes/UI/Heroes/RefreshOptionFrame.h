// Asks how to pay for a draw: with sparks, or with one of two items. For talents, and for the skills of
// heirlooms.
#pragma once

#include <array>
#include <functional>

#include "Classes/UI/Base/FormBase.h"

class RefreshOptionFrame : public FormBase {
public:
    RefreshOptionFrame() : FormBase("RefreshOption.xml") {}
    static RefreshOptionFrame* Instance() { return single<RefreshOptionFrame>(); }

    // An item from the bag; 0: sparks.
    struct Option {
        uint16_t item = 0;
        int price = 0;
    };
    // `chosen` is the index of an option. `done` gets the index of the option that the player has confirmed.
    void Show(std::array<Option, 3> options, int chosen, std::function<void(int)> done);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    void _optionEvt(D_Control* row);
    void _okEvt(D_Control*);

    std::array<Option, 3> m_options;
    int m_before = 0, m_chosen = 0;
    std::function<void(int)> m_done;
    std::array<D_Canvas*, 3> m_rows{};
};
