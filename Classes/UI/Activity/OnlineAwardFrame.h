// Shows a reward for staying in the game for a while.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class OnlineAwardFrame : public FormBase {
public:
    OnlineAwardFrame() : FormBase("OnlineAward.xml") {}
    static OnlineAwardFrame* Instance() { return single<OnlineAwardFrame>(); }

    void Show(const std::string& text);  // `text` names the reward

protected:
    void _initUI() override;
    void _setText() override;

private:
    using FormBase::Show;
};
