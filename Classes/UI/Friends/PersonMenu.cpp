#include "Classes/UI/Friends/PersonMenu.h"

#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Interlude.h"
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
    TextUnfriend = 34117,
    TextInvite = 34649,
    TextBlock = 34703,
    TextUnblock = 34704,
    TextPractise = 36533
};

uint32_t textOf(PersonChoice choice) {
    switch (choice) {
        case PersonVisit: return Texts::Visit;
        case PersonTalk: return Texts::Talk;
        case PersonBefriend: return Texts::Befriend;
        case PersonInvite: return TextInvite;
        case PersonAttack: return TextPractise;
        case PersonUnfriend: return TextUnfriend;
        case PersonBlock: return TextBlock;
        case PersonUnblock: return TextUnblock;
    }
    return 0;
}

constexpr int Buttons = 6, PerRow = 2;
// In units of layouts. `NameY` is the distance from the menu's upper edge down to the name.
constexpr float Edge = 14, Gap = 8, NameHeight = 40, NameY = 44;

std::string buttonName(int index) { return "Canvas_" + std::to_string(index + 1); }

}  // namespace

void PersonMenu::attach(BaseFrame* frame, const std::string& canvas, const std::string& shade, int entrance,
                        std::function<void()> makeRoom) {
    m_frame = frame;
    m_entrance = entrance;
    m_makeRoom = std::move(makeRoom);
    m_pop.attach(frame, canvas, shade);
    for (int i = 0; i < Buttons; ++i) {
        D_Control* button = m_pop.canvas()->Find(buttonName(i));
        onTap(button, frame, [this, button] { choose(PersonChoice(button->getTag())); });
    }
}

void PersonMenu::open(const D_Control* row, const Person& person, const std::vector<PersonChoice>& choices) {
    m_person = person;
    D_Canvas* menu = m_pop.canvas();
    menu->SetText("NameLabel", person.name);
    const bool isFriend = playerFriends->GetFriendChatUserInfo(person.userId);
    const int count = int(choices.size()), rows = (count + PerRow - 1) / PerRow;
    for (int i = 0; i < Buttons; ++i) {
        auto* button = menu->Find<D_Canvas>(buttonName(i));
        button->setVisible(i < count);
        if (i >= count) continue;
        const PersonChoice choice = choices[size_t(i)];
        button->setTag(choice);
        button->SetText("Label", textOf(choice));
        menu->Enable(buttonName(i), !(choice == PersonBefriend && isFriend));
        const int column = i % PerRow, rowsBelow = rows - 1 - i / PerRow;
        const engine::Size size = button->getContentSize();
        button->setPosition(xFromStart(button, uiScaled(Edge) + float(column) * (size.width + uiScaled(Gap))),
                            uiScaled(Edge) + float(rowsBelow) * (size.height + uiScaled(Gap)));
    }
    const float buttonHeight = menu->Find(buttonName(0))->getContentSize().height;
    const float height = uiScaled(Edge + NameHeight) + float(rows) * (buttonHeight + uiScaled(Gap));
    menu->setContentSize({menu->getContentSize().width, height});
    menu->Find("NameLabel")->setPositionY(height - uiScaled(NameY));
    m_pop.showBelow(row);
}

void PersonMenu::choose(PersonChoice choice) {
    m_pop.hide();
    if ((choice == PersonVisit || choice == PersonTalk) && !mayLeave()) return;
    const int64_t user = m_person.userId;
    switch (choice) {
        case PersonVisit:
            GetMainPlayer()->VisitPlayer(user, m_entrance);
            return Interlude::whenCovered(m_makeRoom);
        case PersonTalk:
            m_makeRoom();
            return InvitationNotifysFrame::Instance()->PrivateChat(user, m_person.name);
        case PersonBefriend: playerFriends->Addfriend(Befriend, user); return;
        case PersonInvite: return RequestConsortiaInvitePlayer(user);
        case PersonAttack: return attack();
        case PersonUnfriend:
        case PersonBlock: {
            const bool blocks = choice == PersonBlock;
            auto* window = dynamic_cast<FormBase*>(m_frame);  // null if the menu is in a panel
            return AlertFrame::Instance()->Show(AlertEndFriendship, {user, blocks}, window);
        }
        case PersonUnblock: playerFriends->AddBlackList(user, false); return;
    }
}

void PersonMenu::attack() {
    const auto begin = [user = m_person.userId, entrance = m_entrance](bool revive) {
        if (!revive && !GetMainPlayer()->CheckBattle()) return say(Texts::NoFighters);
        playerFriends->PlayerFriend(user, entrance, revive);
    };
    ReviveHeroFrame::Instance()->CheckRevive(m_frame, begin);
}
