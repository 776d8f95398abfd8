// Choosing heroes for a mode: the list of those whom the player has, the button that leaves only the ones
// whom he prefers, and the slots of the chosen ones. It keeps ids; who has gone, or never fights, drops out.
//
//     m_picker.attach(this, {.list = "CanvsBottom.HeroListBox", .filter = "FilterCanvs.FilterBtn"},
//                     {.limit = 10});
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

// The list and its filter alone, for screens whose slots are something else.
class HeroList {
public:
    struct Controls {
        std::string list = "CanvsBottom.HeroListBox";
        std::string filter;  // none: all heroes
        std::string cell =
            "HeroCanvs";  // in a row; in front of it stands "HeroCanvs_1.", "…_2." if there are several
        int perRow = 1;
        HeroHeadNames names;
    };
    void attach(BaseFrame* frame, const Controls& controls);
    // Who is in the list; all by default. Who never fights isn't.
    void offer(std::function<bool(const Hero&)> offered) { m_offered = std::move(offered); }
    // Who stands behind all others.
    void putLast(std::function<bool(const Hero&)> last) { m_last = std::move(last); }
    // The heroes of the town that is shown, for a post in it. Who stands at another one isn't offered, unless
    // only preferred ones are wanted.
    void offerFor(HeroPlace post) { m_post = post; }
    void onTap(std::function<void(uint32_t hero)> tapped) { m_tapped = std::move(tapped); }
    // After each rebuilding, also by the filter.
    void onBuilt(std::function<void()> built) { m_built = std::move(built); }

    void open();  // all of them again
    void build();
    // The rows' cells, whose tags are the heroes' ids.
    std::vector<D_Canvas*> cells() const;
    D_Canvas* cell(uint32_t hero) const;  // null for somebody who isn't listed
    void reveal(uint32_t hero);           // the list rolls to him

private:
    void filter();
    std::vector<Hero*> listed() const;
    D_Canvas* cellAt(int index) const;

    BaseFrame* m_frame = nullptr;
    D_ListBox* m_list = nullptr;
    D_Canvas* m_filter = nullptr;
    std::string m_cell;
    int m_perRow = 1, m_count = 0;
    HeroHeadNames m_names;
    std::function<bool(const Hero&)> m_offered, m_last;
    std::optional<HeroPlace> m_post;
    std::function<void(uint32_t)> m_tapped;
    std::function<void()> m_built;
};

class HeroPicker {
public:
    struct Rules {
        size_t limit = 6;
        bool oneOfAFamily = true;
        bool inOrder = false;  // the slots keep the order of choice; else the strongest stands first
        std::function<bool(const Hero&)> offered;      // nobody else is listed or stays chosen
        std::function<uint32_t(const Hero&)> refused;  // the text that says why not now; 0: he can come
    };
    // "selectedImg" marks the chosen ones in the list. Slots may be none; see slotsOf.
    void attach(BaseFrame* frame, const HeroList::Controls& controls, const std::vector<D_Canvas*>& slots,
                Rules rules);
    // The slots of a list whose rows hold "HeroCanvs_1", "HeroCanvs_2", …
    static std::vector<D_Canvas*> slotsOf(D_ListBox* list, int count, int perRow = 2);
    void onChanged(std::function<void()> changed) { m_changed = std::move(changed); }

    void open(const HeroIds& chosen);
    // Another group for the same list.
    void set(const HeroIds& chosen);
    void refresh();  // the roster has changed
    void toggle(uint32_t hero);

    const HeroIds& chosen() const { return m_chosen; }
    std::vector<const Hero*> heroes() const;  // as the slots show them
    bool has(uint32_t hero) const;
    int64_t power() const;
    // Since it was opened, set or saved.
    bool isChanged() const { return m_chosen != m_opened; }
    void save(E_UserLocalDataType kind);
    void keep() { m_opened = m_chosen; }

private:
    void dropInvalid(HeroIds& heroes) const;
    void show();

    HeroList m_list;
    std::vector<D_Canvas*> m_slots;
    Rules m_rules;
    HeroIds m_chosen, m_opened;
    std::function<void()> m_changed;
};
