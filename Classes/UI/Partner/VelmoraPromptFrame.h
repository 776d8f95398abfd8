// Shall a friend hear of it in the partner's app, too?
#pragma once

#include "Classes/UI/Base/FormBase.h"

class VelmoraPromptFrame : public FormBase {
public:
    enum Kind { AsksForRaces = 1, Likes = 2, HasRaces = 3 };

    VelmoraPromptFrame() : FormBase("VelmoraPrompt.xml") {}
    static VelmoraPromptFrame* Instance() { return single<VelmoraPromptFrame>(); }

    // The first of the friends is told, and then the caller.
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
