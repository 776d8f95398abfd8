// What one can do about another player: the menu of his row, wherever people are listed.
//
//     <Canvas Name="PersonMenu" W="380" H="300" Background="{1,ui/base/panel.png}"
//             Style="base/person_menu.xml"/>
//     m_menu.attach(this, "PersonMenu", "MenuShade", EntranceFriends);
//     m_menu.open(row, {userId, name}, {PersonVisit, PersonBefriend, PersonBlock});
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Classes/UI/Base/InnerPop.h"

enum PersonChoice {
    PersonVisit,
    PersonTalk,
    PersonBefriend,  // grey for friends
    PersonInvite,    // to the own guild
    PersonAttack,    // in friendship
    PersonUnfriend,  // from a friend
    PersonBlock,
    PersonUnblock,
};

struct Person {
    int64_t userId = 0;
    std::string name;
};

class PersonMenu {
public:
    // A visitor comes home through the entrance. Before he leaves, the screen makes room.
    void attach(BaseFrame* frame, const std::string& canvas, const std::string& shade, int entrance,
                std::function<void()> makeRoom);
    // Asked first; whoever has to stay has been told why.
    std::function<bool()> mayLeave = [] { return true; };
    void open(const D_Control* row, const Person& person, const std::vector<PersonChoice>& choices);
    void hide() { m_pop.hide(); }
    D_Canvas* canvas() const { return m_pop.canvas(); }

private:
    void choose(PersonChoice choice);
    void attack();

    BaseFrame* m_frame = nullptr;
    InnerPop m_pop;
    int m_entrance = 0;
    std::function<void()> m_makeRoom;
    Person m_person;
};
