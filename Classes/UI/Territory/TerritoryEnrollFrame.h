// The window in which a guild chooses the hour of its war for territory.
#pragma once

#include "Classes/UI/Guild/GuildPopFrame.h"

class TerritoryEnrollFrame : public GuildPopFrame {
public:
    TerritoryEnrollFrame() : GuildPopFrame("TerritoryEnroll.xml") {}
    static TerritoryEnrollFrame* Instance() { return single<TerritoryEnrollFrame>(); }
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    void choose(int slot);
    void showWhenWarsBegin();
    int m_slot = 1;  // the chosen war of the day, from 1
};
