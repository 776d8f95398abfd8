// A hero's first page: four panels with his skill, talents, pet and values, and the icons that choose between
// them.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <functional>

#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Heroes/HeroPetPanel.h"
#include "Classes/UI/Heroes/HeroTalentPanel.h"

class HeroBasePage {
public:
    enum Panel { PanelSkill, PanelTalent, PanelPet, PanelAttributes };
    static constexpr size_t PanelCount = PanelAttributes + 1;

    void attach(FormBase* frame, D_Canvas* page);
    // `go` opens the lessons for the hero's skill, or the sources of his values.
    void onLessons(std::function<void()> go) { m_lessons = std::move(go); }
    void onSources(std::function<void()> go) { m_sources = std::move(go); }

    // `keep`: keeps the panel that was open; false: opens the one with the skill.
    void show(const Hero& hero, bool keep);
    void open(Panel panel);  // does nothing if the hero has no such panel
    void setVisible(bool visible);
    HeroTalentPanel& talents() { return m_talents; }
    void ReflashPetList(const Hero& hero);  // called when pets have changed

private:
    const Hero* hero() const;
    void _HeroInfo_RefreshSkill(const Hero& hero);
    void _HeroInfo_RefreshAttr(const Hero& hero);
    void showTitle();

    D_Canvas* m_page = nullptr;
    // `m_selectors`: the icons that open the panels.
    std::array<D_Canvas*, PanelCount> m_panels{}, m_selectors{};
    std::array<LayoutPosition, PanelCount> m_selectorPlaces;
    Panel m_panel = PanelSkill;
    uint32_t m_hero = 0;
    PagedText m_skillText;
    HeroTalentPanel m_talents;
    HeroPetPanel m_pets;
    std::function<void()> m_lessons, m_sources;
};
