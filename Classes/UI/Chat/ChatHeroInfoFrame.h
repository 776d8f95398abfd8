// Shows a hero whom a player has sent in the chat: his abilities, and what makes him stronger.
#pragma once

#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/UI/Base/BaseFrame.h"

class Hero;

class ChatHeroInfoFrame : public BaseFrame {
public:
    ChatHeroInfoFrame() : BaseFrame("ChatHeroInfo.xml") { m_bCenter = true; }
    static ChatHeroInfoFrame* Instance() { return single<ChatHeroInfoFrame>(); }

    // `caller` is the screen with the chat; this window closes with it.
    void Show(const SOCIAL_HEROINFO& hero, BaseFrame* caller);

protected:
    void _initUI() override;
    void _setText() override;

private:
    void turnTo(bool more);
    void fill(const Hero& hero, const SOCIAL_HEROINFO& seen);
    void showPart(const char* canvas, const std::string& picture, const std::string& level);

    bool m_more = false;
};
