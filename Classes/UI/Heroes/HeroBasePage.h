// A hero's first page: four panels with his skill, talents, pet and values, and the icons that choose between
// them.
#pragma once

#include <array>
#include <cstdint>
#include <functional>

#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Heroes/HeroPetPanel.h"
#include "Classes/UI/Heroes/HeroTalentPanel.h"

class HeroBasePage {
public:
    enum Panel { PanelSkill = 0, PanelTalent = 1, PanelPet = 2, PanelAttributes = 3 };

    void attach(FormBase* frame, D_Canvas* page);
    void onLessons(std::function<void()> go) { m_lessons = std::move(go); }  // opens lessons for his skill
    void onSources(std::function<void()> go) { m_sources = std::move(go); }  // opens sources of his values

    // `keep`: keeps the panel that was open.
    void show(const Hero& hero, bool keep);
    void open(Panel panel);
    void setVisible(bool visible);
    HeroTalentPanel& talents() { return m_talents; }
    void ReflashPetList(const Hero& hero);

private:
    const Hero* hero() const;
    void _HeroInfo_RefreshSkill(const Hero& hero);
    void _HeroInfo_RefreshAttr(const Hero& hero);
    void showTitle();

    D_Canvas* m_page = nullptr;
    std::array<D_Canvas*, 4> m_panels{}, m_selectors{};
    std::array<LayoutPosition, 4> m_selectorPlaces;
    Panel m_panel = PanelSkill;
    uint32_t m_hero = 0;
    PagedText m_skillText;
    HeroTalentPanel m_talents;
    HeroPetPanel m_pets;
    std::function<void()> m_lessons, m_sources;
};
