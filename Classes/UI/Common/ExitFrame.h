// A small question with OK and Cancel, for a fixed set of decisions; it pauses the tutorial.
#pragma once

#include "Classes/UI/Base/FormBase.h"

// Quit, guild member decisions (2 to 7), arena fight, expired account, two of the friends' panel.
using E_ExitFrameType = uint32_t;  // 1 to 11

class ExitFrame : public FormBase {
public:
    static ExitFrame* Instance();

    void Show(E_ExitFrameType kind, const std::vector<long long>& values = {}, FormBase* caller = nullptr);
    E_ExitFrameType kind() const { return m_kind; }

private:
    ExitFrame() : FormBase("Exit.xml") {}
    using FormBase::Show;

    E_ExitFrameType m_kind = 0;
};
