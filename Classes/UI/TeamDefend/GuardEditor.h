// The page of `TeamDefendFrame` that edits the player's plans for team defence: he places buildings from a
// box on the map, posts heroes in them, and raises the level of each kind of building.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/GuardianPanel.h"

class BaseFrame;
class Building;
class D_Canvas;
class D_Control;
class TeamDefendFrame;

class GuardEditor : public engine::Ref {
public:
    // What the buttons of the chosen building do.
    enum Action { Describe, Remove, PostCrew, PostHero };

    void attach(TeamDefendFrame* frame);
    void setText();
    void open();
    void close();
    void update();  // shows the progress of upgrades

    void select(Building* building);  // the building that was chosen on the map; null: none
    void moved();                     // called when a building was moved on the map
    void changed();                   // called when a hero has taken or left a post
    void refreshKinds();              // updates the cards in the box: levels, and how many are left
    void closeClick();

    // --- Answers to the question whether to save
    void save();
    void goOn();  // leaves the editor, or opens the next or previous plan

private:
    static constexpr int Cards = 5;       // cards in the box: one for each kind of building
    enum Way { Leaves, Previous, Next };  // what follows the question whether to save

    Building* chosen() const;
    D_Canvas* canvas(const std::string& path) const;
    void enableSave(bool on);
    void showSlot();
    void showButtons(bool animated);  // shows the buttons of the chosen building
    void act(Action action);          // carries out the action on the chosen building
    void showProtector();             // shows the guardian whom the posted heroes bring
    void showBox(bool open);
    void spreadCards();
    void showKind(D_Canvas* card, const Building& kind);
    void lay(int card);    // places a building of this card on the map
    void turnTo(Way way);  // leaves the editor, or opens another slot; first asks whether to save changes
    void load(int slot);

    TeamDefendFrame* m_frame = nullptr;
    int32_t m_chosen = 0;  // id of the chosen building; 0: none
    Way m_way = Leaves;
    std::vector<D_Control*> m_buttons;  // the buttons that the chosen building has
    GuardianPanel m_guardian;
    Effects m_glow;
};
