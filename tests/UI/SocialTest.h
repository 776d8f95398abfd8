// For tests of the chat and of the friends' window: the sample account in its town, with its friends.
#pragma once

#include "Classes/Auth/AuthManager.h"
#include "Classes/Logic/Chat/Contacts.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "tests/support/GameTest.h"

struct SocialTest : GameTest {
    static constexpr int64_t Stranger = 9001;  // this player isn't a friend

    SocialTest() {
        enterMainCity();
        until([] { return !playerFriends->list().empty(); });
        AuthManager::Instance()->isBound = true;  // only players with a linked account may write
    }
    ~SocialTest() override {
        AuthManager::Instance()->isBound = false;
        playerContacts->forget(Stranger);
    }

    // A private message to the player. Texts that are too long are cut, and then have no closing zero.
    static MSG_REQUEST_SOCIAL_CHAT messageFrom(int64_t sender, const std::string& name,
                                               const std::string& words) {
        auto m = blank<MSG_REQUEST_SOCIAL_CHAT>(Requests::Talk);
        m.sender = sender;
        m.target = GetMainPlayer()->GetUserId();
        m.channel = m.Private;
        std::copy_n(name.data(), std::min(name.size(), sizeof m.name), m.name);
        std::copy_n(words.data(), std::min(words.size(), sizeof m.text), m.text);
        return m;
    }
    // A button of an open `PersonMenu`.
    static D_Canvas* menuButton(BaseFrame* screen, const std::string& menu, PersonChoice choice) {
        constexpr int buttons = 6;
        for (int i = 1; i <= buttons; ++i) {
            auto* button = control<D_Canvas>(screen, menu + ".Canvas_" + std::to_string(i));
            if (button->IsVisibleEx() && button->getTag() == choice) return button;
        }
        ADD_FAILURE() << "no button for choice " << choice;
        return control<D_Canvas>(screen, menu);
    }
    static D_ListBox* list(BaseFrame* screen, const char* path) { return control<D_ListBox>(screen, path); }
    // Returns the text of a message in a list.
    static std::string words(D_Canvas* row) {
        return row->Find<D_Label>("CanvasItem.LabelContent")->GetText();
    }

    ChatFrame* chat = ChatFrame::Instance();
    InvitationNotifysFrame* friends = InvitationNotifysFrame::Instance();
};
