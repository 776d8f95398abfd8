// Asks whether to notify a friend in the partner's app, too.
#pragma once

#include <functional>
#include <vector>

#include "Classes/Net/NetCenter/PartnerMessages.h"
#include "Classes/UI/Base/FormBase.h"

class VelmoraPromptFrame : public FormBase {
public:
    VelmoraPromptFrame() : FormBase("VelmoraPrompt.xml") {}
    static VelmoraPromptFrame* Instance() { return single<VelmoraPromptFrame>(); }

    // `news`: what the friend is told. `friends`: their user ids. After OK, notifies the first of them, and
    // then calls `PromptCompleted`.
    void Show(MSG_REQUEST_NOTIFYFRIEND::Flag news, std::vector<int64_t> friends,
              std::function<void()> PromptCompleted = {});

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    void okClick();

    MSG_REQUEST_NOTIFYFRIEND::Flag m_news = MSG_REQUEST_NOTIFYFRIEND::AsksForRaces;
    std::vector<int64_t> m_friends;
    std::function<void()> m_completed;
};
