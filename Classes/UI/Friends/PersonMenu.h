// The menu that opens at another player's row in a list, with what the player can do with him: visit him,
// talk to him, befriend him and so on.
//
//     <Canvas Name="PersonMenu" W="380" H="300" Background="{1,ui/base/panel.png}"
//             Style="base/person_menu.xml"/>
//     m_menu.attach(this, "PersonMenu", "MenuShade", EntranceFriends, [this] { Close(); });
//     m_menu.open(row, {userId, name}, {PersonVisit, PersonBefriend, PersonBlock});
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "Classes/UI/Base/InnerPop.h"

enum PersonChoice {
    PersonVisit,
    PersonTalk,
    PersonBefriend,  // disabled if he is a friend already
    PersonInvite,    // into the player's guild
    PersonAttack,    // a friendly battle
    PersonUnfriend,  // ends the friendship, after a question
    PersonBlock,     // blocks the player and ends the friendship, after a question
    PersonUnblock,
};

struct Person {
    int64_t userId = 0;
    std::string name;
};

class PersonMenu {
public:
    // `canvas` and `shade` are paths in the layout of `frame`. `entrance`, from Entrances.h, decides which
    // screens open after a visit or a battle, if any. `makeRoom` closes or folds the screen before a visit or a
    // talk.
    void attach(BaseFrame* frame, const std::string& canvas, const std::string& shade, int entrance,
                std::function<void()> makeRoom);
    // Called before a visit or a talk. If the player can't leave now, it tells him why, and returns false.
    std::function<bool()> mayLeave = [] { return true; };
    // Opens the menu at `row`, with one button for each of up to six choices.
    void open(const D_Control* row, const Person& person, const std::vector<PersonChoice>& choices);
    void hide() { m_pop.hide(); }
    D_Canvas* canvas() const { return m_pop.canvas(); }  // null before `attach`

private:
    void choose(PersonChoice choice);
    void attack();

    BaseFrame* m_frame = nullptr;
    InnerPop m_pop;
    int m_entrance = 0;
    std::function<void()> m_makeRoom;
    Person m_person;
};
