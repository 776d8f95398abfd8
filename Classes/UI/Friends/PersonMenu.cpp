#include "Classes/UI/Friends/PersonMenu.h"

#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Heroes/ReviveHeroFrame.h"
#include "Classes/Widgets/D_UI.h"

namespace {

enum : uint32_t {
    TextPart = 34117,
    TextInvite = 34649,
    TextBlock = 34703,
    TextUnblock = 34704,
    TextPractise = 36533
};
constexpr uint32_t texts[] = {Texts::Visit, Texts::Talk, Texts::Befriend, TextInvite,
                              TextPractise, TextPart,    TextBlock,       TextUnblock};
static_assert(std::size(texts) == PersonUnblock + 1);  // `texts` is indexed by `PersonChoice`
constexpr int Buttons = 6, PerRow = 2;
constexpr float Edge = 14, Gap = 8, Name = 40;

}  // namespace

void PersonMenu::attach(BaseFrame* frame, const std::string& canvas, const std::string& shade, int entrance,
                        std::function<void()> makeRoom) {
    m_frame = frame;
    m_entrance = entrance;
    m_makeRoom = std::move(makeRoom);
    m_pop.attach(frame, canvas, shade);
    for (int i = 1; i <= Buttons; ++i) {
        D_Control* button = m_pop.canvas()->Find("Canvas_" + std::to_string(i));
        onTap(button, frame, [this, button] { choose(PersonChoice(button->getTag())); });
    }
}

void PersonMenu::open(const D_Control* row, const Person& person, const std::vector<PersonChoice>& choices) {
    m_person = person;
    D_Canvas* menu = m_pop.canvas();
    menu->SetText("NameLabel", person.name);
    const auto rows = int(choices.size() + PerRow - 1) / PerRow;
    for (int i = 0; i < Buttons; ++i) {
        const std::string name = "Canvas_" + std::to_string(i + 1);
        auto* button = menu->Find<D_Canvas>(name);
        button->setVisible(i < int(choices.size()));
        if (!button->isVisible()) continue;
        const PersonChoice choice = choices[size_t(i)];
        button->setTag(choice);
        button->SetText("Label", texts[choice]);
        menu->Enable(name, choice != PersonBefriend || !playerFriends->GetFriendChatUserInfo(person.userId));
        const engine::Size size = button->getContentSize();
        button->setPosition(
            xFromStart(button, uiScaled(Edge) + float(i % PerRow) * (size.width + uiScaled(Gap))),
            uiScaled(Edge) + float(rows - 1 - i / PerRow) * (size.height + uiScaled(Gap)));
    }
    const float buttonHeight = menu->Find("Canvas_1")->getContentSize().height;
    const float height = uiScaled(Edge + Name) + float(rows) * (buttonHeight + uiScaled(Gap));
    menu->setContentSize({menu->getContentSize().width, height});
    menu->Find("NameLabel")->setPositionY(height - uiScaled(Name + 4));
    m_pop.showBelow(row);
}

void PersonMenu::choose(PersonChoice choice) {
    m_pop.hide();
    const int64_t user = m_person.userId;
    switch (choice) {
        case PersonVisit:
            if (!mayLeave()) return;
            m_makeRoom();
            return GetMainPlayer()->VisitPlayer(user, m_entrance);
        case PersonTalk:
            if (!mayLeave()) return;
            m_makeRoom();
            return InvitationNotifysFrame::Instance()->PrivateChat(user, m_person.name);
        case PersonBefriend: playerFriends->Addfriend(Befriend, user); return;
        case PersonInvite: return RequestConsortiaInvitePlayer(user);
        case PersonAttack: return attack();
        case PersonUnfriend:
            return AlertFrame::Instance()->Show(AlertEndFriendship, {user}, dynamic_cast<FormBase*>(m_frame));
        case PersonBlock:
            return AlertFrame::Instance()->Show(AlertEndFriendship, {user, true},
                                                dynamic_cast<FormBase*>(m_frame));
        case PersonUnblock: playerFriends->AddBlackList(user, false); return;
    }
}

void PersonMenu::attack() {
    ReviveHeroFrame::Instance()->CheckRevive(m_frame, [user = m_person.userId](bool revive) {
        if (!revive && !GetMainPlayer()->CheckBattle()) return say(Texts::NoFighters);
        playerFriends->PlayerFriend(user, EntranceFriends, revive);
    });
}
