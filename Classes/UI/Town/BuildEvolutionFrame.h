// The window in which the player turns a tower into another kind.
#pragma once

#include <map>

#include "Classes/UI/Base/FormBase.h"

class Building;
class D_ListBox;

class BuildEvolutionFrame : public FormBase {
public:
    BuildEvolutionFrame() : FormBase("buildingEvolution.xml") {}
    static BuildEvolutionFrame* Instance() { return single<BuildEvolutionFrame>(); }
    void Show(Building* building);
    void ShowFor(const ScreenTarget& target) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using FormBase::Show;
    void _appendItem(int kind, int level, bool enabled);  // `enabled`: the tower can become this kind
    void showInfo(bool shown);                            // shows the values of one kind, or all kinds
    void _infoClick(D_Control* button);
    void _backClick(D_Control*) { showInfo(false); }
    void _evolveClick(D_Control* item);

    int32_t m_building = 0;       // the tower's id
    std::map<int, int> m_levels;  // the level of each listed kind
    D_ListBox *m_items = nullptr, *m_values = nullptr;
};
