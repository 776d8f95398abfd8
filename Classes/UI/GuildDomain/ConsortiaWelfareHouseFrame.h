// The guild's welfare house: chests for which all members work, gifts that members leave for each other, and
// pay for members who have helped.
#pragma once

#include <vector>

#include "Classes/Data/Goods.h"
#include "Classes/Net/GuildDomainRecords.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"

enum E_ConsortiaWelfareHouseFrameTab { WelfareTabBoxes = 1, WelfareTabRedPackets = 2, WelfareTabSalary = 3 };

class ConsortiaWelfareHouseFrame : public FormBase, public Refreshable {
public:
    ConsortiaWelfareHouseFrame() : FormBase("ConsortiaWelfareHouse.xml") {}
    static ConsortiaWelfareHouseFrame* Instance() { return single<ConsortiaWelfareHouseFrame>(); }

    void ShowType(int tab);
    void ShowFor(const ScreenTarget& target) override { ShowType(target.tab); }
    void Update(float seconds);  // once a second
    void Refresh() override;

    void ShowBoxList(const MSG_RESP_DOMAIN_GUILDCHEST& m);
    void ShowRedPacketList(const MSG_RESP_DOMAIN_REDPACKET& m);
    void RespDomainGainWelfare(const MSG_RESP_DOMAIN_GAINWELFARE& m);
    void RespDomainBroadcast(const MSG_RESP_DOMAIN_BROADCAST& m);
    void RespWorldServerDomainInfo();  // called when there is something new to collect
    void showMakers(const MSG_RESP_DOMAIN_CHEST_RANK& m);
    void RespGuildSalaryInfo(const MSG_RESP_GUILD_SALARY_INFO& m);
    void RespGuildSalaryReward(bool done);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    static std::string timeLeft(int64_t seconds);
    void chooseTab(int tab);
    void ChangeTab(int tab);
    void showJob();

    // --- Chests
    struct DomainBoxInfo {
        float seconds;  // until the chest expires
        uint16_t id;
        uint8_t kind;
    };
    void showProgress(int progress, int level, int percent);
    void showCoolDown();
    void showBoxes();
    std::vector<ItemInfo> parcels() const;  // the items in all chests
    void _GetboxClick();
    void chestsTaken();
    void reportNothingWaits() const;

    // --- Gifts
    bool isFree(const MSG_RESP_DOMAIN_REDPACKET_TEMP& packet) const { return packet.shares && !packet.taken; }
    void askForGifts();
    void giftTaken(uint16_t id);  // the player has taken a share
    void showGiftsWait();
    void addRedPacket(const MSG_RESP_DOMAIN_REDPACKET_TEMP& packet);
    D_Canvas* packetRow(uint16_t id) const;
    void showPacketTimes();

    // --- Pay (WelfarePay.cpp)
    bool closeWhileCounted();
    void UpdateSalaryData();
    void SetReward(int index, int amount);  // `index`: the server's number of a resource
    void _GetSalaryClick();

    TabStrip m_tabs;
    int m_tab = 0;
    std::vector<DomainBoxInfo> m_boxes;  // those that expire first are first
    bool m_boxesKnown = false;
    std::vector<MSG_RESP_DOMAIN_REDPACKET_TEMP> m_packets;
    bool m_listBegins = true;  // whether the next page begins a new list
    MSG_RESP_GUILD_SALARY_INFO m_salary{};
    int m_chestsToday = 0;
    bool m_rests = false;  // no more chests come today
};
