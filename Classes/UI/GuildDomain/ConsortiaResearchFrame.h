// The window of the guild's research: buffs that help a member for a while. He pays them with his own
// pledges; the next level of a buff is paid from the guild's wealth.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

struct T_BuffInfo;

class ConsortiaResearchFrame : public FormBase, public Refreshable {
public:
    ConsortiaResearchFrame() : FormBase("ConsortiaResearch.xml") {}
    static ConsortiaResearchFrame* Instance() { return single<ConsortiaResearchFrame>(); }

    void Refresh() override;
    void RespDomainBuffUpgrade(int32_t buff);  // called when the guild has reached this level of a buff
    void Update();                             // once a second

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    // The list of buffs, and one buff with its next level.
    enum E_ConsortiaResearchFrameTab { PageMain, PageInfo };
    void turnTo(E_ConsortiaResearchFrameTab page);  // also updates the page if it is open already
    void showBought();                              // shows the buffs that the player has now
    void showTimes();                               // shows how long the player's buffs still work
    void showAll();                                 // shows the buffs that the player can buy
    void fill(D_Canvas* item, const T_BuffInfo& buff);
    void showBuff(const T_BuffInfo& buff);
    void showUpgrade(const T_BuffInfo& buff);
    void buy(int32_t buff);
    void cancel(int32_t buff);
    void upgrade();  // asks whether the guild pays for the next level of `m_chosen`

    E_ConsortiaResearchFrameTab m_page = PageMain;
    int32_t m_chosen = 0;           // the buff of `PageInfo`
    std::vector<int32_t> m_bought;  // the player's buffs, in the order of the list
};
