// The welfare house's page about the members' daily pay, which messages call salary. It is raised by what the
// guild and the member have done.
#pragma once

#include "Classes/Net/NetCenter/GuildDomainRecords.h"

class ConsortiaWelfareHouseFrame;
class D_Canvas;

class WelfarePayPage {
public:
    explicit WelfarePayPage(ConsortiaWelfareHouseFrame* house) : m_house(house) {}

    void attach();            // called once, when the house's layout is loaded
    void setText();           // also called after a change of language
    void clear();             // forgets the pay until the server has answered again
    void UpdateSalaryData();  // shows the pay that can be collected, or the next one and the time until then
    // In the first hour of the day, tells the player that the pay is still being computed, closes the window,
    // and returns true.
    bool closeWhileCounted();
    bool hasSalary() const { return m_salary.open; }  // false: there is no pay yet, or it isn't known

    void RespGuildSalaryInfo(const MSG_RESP_GUILD_SALARY_INFO& m);
    void RespGuildSalaryReward(bool done);  // `done`: the player has got his pay

private:
    void showJob();  // shows the player's office or title in the guild
    // Shows an amount of pay. `currency`: a `MSG_RESP_GUILD_SALARY_INFO::Currency`.
    void SetReward(int currency, int amount);
    void _GetSalaryClick();

    ConsortiaWelfareHouseFrame* m_house;
    D_Canvas* m_page = nullptr;
    MSG_RESP_GUILD_SALARY_INFO m_salary{};
};
