// Shows a hero whom a player has sent in the chat. The first page has his main values, his abilities and what
// he wears, the second page further values.
#pragma once

#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/UI/Base/BaseFrame.h"

class Hero;

class ChatHeroInfoFrame : public BaseFrame {
public:
    ChatHeroInfoFrame() : BaseFrame("ChatHeroInfo.xml") { m_bCenter = true; }
    static ChatHeroInfoFrame* Instance() { return single<ChatHeroInfoFrame>(); }

    // `caller` is the screen with the chat; this window closes with it. Heroes of unknown kinds aren't shown.
    void Show(const SOCIAL_HEROINFO& seen, BaseFrame* caller);

protected:
    void _initUI() override;
    void _setText() override;

private:
    void turnTo(int page);
    void showValues(const Hero& hero);
    void showSkills(const Hero& hero);
    void showInscription(const Hero& hero);
    void showSoulArms(uint16_t skillId);  // 0: the hero has none
    // Shows an ability, or a thing that the hero wears. Without a `picture`, its place stays empty.
    void showPart(const char* canvas, const std::string& picture, const std::string& level);

    int m_page = 1;  // 1 or 2
};
