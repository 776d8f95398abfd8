// Lets the player choose heroes, with a list of his heroes, a button that limits it to preferred ones, and
// slots for the chosen ones. It stores ids; heroes who were removed or never fight are dropped.
//
//     m_picker.attach(this, {.list = "CanvsBottom.HeroListBox", .filter = "FilterCanvs.FilterBtn"},
//                     slots, {.limit = 10});
//     m_picker.onChanged([this] { … });                                       power, counter, buttons
//     m_picker.open(UserLocalData::Instance()->heroes(LocalCoop));            when the screen opens
//     if (m_picker.isChanged()) …                                             ask before leaving
//     m_picker.save(LocalCoop);                                               writes only what was changed
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "Classes/Logic/LocalData/LocalFileManager.h"
#include "Classes/Logic/LocalData/LocalRecords.h"
#include "Classes/UI/Heroes/HeroHead.h"
#include "Classes/UI/Heroes/HeroLists.h"

class BaseFrame;
class D_Canvas;
class D_ListBox;
class Hero;

// A list of the player's heroes, with a button that limits it to preferred ones.
class HeroList {
public:
    struct Controls {
        std::string list = "CanvsBottom.HeroListBox";
        std::string filter;  // the button that limits the list to preferred heroes; empty: none
        // The name of a cell. If rows have several, it follows "HeroCanvs_1.", "HeroCanvs_2." …
        std::string cell = "HeroCanvs";
        int perRow = 1;
        HeroHeadNames names;
    };
    void attach(BaseFrame* frame, const Controls& controls);
    // Sets which heroes are listed; by default all. Heroes who never fight are left out.
    void offer(std::function<bool(const Hero&)> offered) { m_offered = std::move(offered); }
    // Sets which heroes are listed last.
    void putLast(std::function<bool(const Hero&)> last) { m_last = std::move(last); }
    // Lists the heroes of the town that is shown, for a post in it; see `HeroFilterByType`.
    void offerFor(HeroPost post) { m_post = post; }
    void onTap(std::function<void(uint32_t hero)> tapped) { m_tapped = std::move(tapped); }
    // Called after each rebuilding of the list, also by the filter.
    void onBuilt(std::function<void()> built) { m_built = std::move(built); }

    void open();                                      // removes the filter, and builds the list
    void removeFilter() { m_preferredOnly = false; }  // takes effect with the next `build`
    void build();
    // The cells with heroes; their tags are the heroes' ids.
    std::vector<D_Canvas*> cells() const;
    D_Canvas* cell(uint32_t hero) const;  // null if the hero isn't listed
    void reveal(uint32_t hero);           // scrolls to the hero

private:
    void filter();
    std::vector<Hero*> listed() const;
    D_Canvas* cellAt(int index) const;

    BaseFrame* m_frame = nullptr;
    D_ListBox* m_list = nullptr;
    D_Canvas* m_filter = nullptr;
    bool m_preferredOnly = false;
    std::string m_cell;
    int m_perRow = 1;
    int m_count = 0;  // how many heroes are listed
    HeroHeadNames m_names;
    std::function<bool(const Hero&)> m_offered, m_last;
    std::optional<HeroPost> m_post;
    std::function<void(uint32_t)> m_tapped;
    std::function<void()> m_built;
};

// A `HeroList` in which a tap chooses a hero or removes him from the choice, and slots that show the chosen
// ones.
class HeroPicker {
public:
    struct Rules {
        size_t limit = 6;  // how many heroes can be chosen
        bool oneOfAFamily = true;
        bool inOrder = false;  // chosen heroes keep the order of choice; else the strongest is first
        std::function<bool(const Hero&)> offered;      // only these heroes are listed and can be chosen
        std::function<uint32_t(const Hero&)> refused;  // text that says why a hero can't be chosen; 0: he can
    };
    // In the list, "selectedImg" marks the chosen heroes. `slots` may be empty; see slotsOf.
    void attach(BaseFrame* frame, const HeroList::Controls& controls, const std::vector<D_Canvas*>& slots,
                Rules rules);
    // The slots of a list whose rows have "HeroCanvs_1", "HeroCanvs_2", …
    static std::vector<D_Canvas*> slotsOf(D_ListBox* list, int count, int perRow = 2);
    void onChanged(std::function<void()> changed) { m_changed = std::move(changed); }

    void open(const HeroIds& chosen);
    // Exchanges the chosen heroes, for screens with several groups.
    void set(const HeroIds& chosen);
    void refresh();  // drops heroes who were removed, and builds the list again
    void toggle(uint32_t hero);

    const HeroIds& chosen() const { return m_chosen; }
    std::vector<const Hero*> heroes() const;  // the chosen heroes, in the order of the slots
    bool has(uint32_t hero) const;
    int64_t power() const;
    // Whether the choice has changed since it was opened, set, kept or saved.
    bool isChanged() const { return m_chosen != m_opened; }
    void save(E_UserLocalDataType kind);  // writes a changed choice to the local data
    void keep() { m_opened = m_chosen; }  // lets the choice count as unchanged, without saving it

private:
    void take(const HeroIds& chosen);
    void dropInvalid(HeroIds& heroes) const;
    void show();

    HeroList m_list;
    std::vector<D_Canvas*> m_slots;
    Rules m_rules;
    HeroIds m_chosen;
    HeroIds m_opened;  // the choice with which `isChanged` compares
    std::function<void()> m_changed;
};
