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

    struct Option {
        uint16_t item = 0;  // one item of this kind from the bag pays; 0: sparks pay
        int price = 0;      // in sparks; not used for an item
    };
    using Options = std::array<Option, 3>;
    // `chosen` is the index of an option. `done` gets the index of the option that the player has confirmed;
    // if he closes the window, it isn't called.
    void Show(const Options& options, int chosen, std::function<void(int option)> done);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    void _optionEvt(D_Control* row);
    void _okEvt(D_Control*);

    Options m_options;
    int m_before = 0, m_chosen = 0;  // the options that were chosen when the window opened, and now
    std::function<void(int)> m_done;
    std::array<D_Canvas*, std::tuple_size_v<Options>> m_rows{};  // their tags are the indices of the options
};
