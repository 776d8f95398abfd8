// Asks whether to notify a friend in the partner's app, too.
#pragma once

#include "Classes/UI/Base/FormBase.h"

class VelmoraPromptFrame : public FormBase {
public:
    enum Kind { AsksForRaces = 1, Likes = 2, HasRaces = 3 };

    VelmoraPromptFrame() : FormBase("VelmoraPrompt.xml") {}
    static VelmoraPromptFrame* Instance() { return single<VelmoraPromptFrame>(); }

    // After OK, notifies the first of `friends`, and then calls `PromptCompleted`.
    void Show(Kind kind, std::vector<int64_t> friends, std::function<void()> PromptCompleted = {});

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    void okClick();

    Kind m_kind = AsksForRaces;
    std::vector<int64_t> m_friends;
    std::function<void()> m_completed;
};
