// The window of the guild's bosses: two lists of them, the state of the boss who is being fought, and a
// ranking of members by damage.
#pragma once

#include <string>
#include <vector>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/PagedText.h"
#include "Classes/UI/Base/TabStrip.h"

class D_ListBox;
struct T_ConsortiaBoss;
struct MSG_RESP_CONSORTIABOSSINFO_SELF;

class ConsortiaBossFrame : public FormBase {
public:
    ConsortiaBossFrame() : FormBase("ConsortiaBoss.xml") {}
    static ConsortiaBossFrame* Instance() { return single<ConsortiaBossFrame>(); }

    void Show(FormBase* caller);
    void Show() override;
    void ShowFor(const ScreenTarget&) override { Show(nullptr); }
    void ShowFrame() override;

    // Requests the state of the bosses. Until it arrives, the player can't wake or fight one.
    void DoRequestConsortiaBossInfo();
    void InitConsortiaBossInfo();  // shows the new state of `GuildBoss`
    // Shows the player's rank, and the rewards of all ranks.
    void UpdateBossSelfInfo(const MSG_RESP_CONSORTIABOSSINFO_SELF& message);
    void Update();  // once a second

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    struct Row {
        const T_ConsortiaBoss* boss = nullptr;
        D_Canvas* item = nullptr;
    };
    void buildLadder(int type);  // fills the list of single bosses or of pairs
    // `position`: the boss's place in his list, from 1.
    void addRow(D_Canvas* item, const T_ConsortiaBoss& boss, int position);
    void showRow(const Row& row);
    void showTimes(const Row& row);
    static std::string beatenBy();  // text for a beaten boss, with the name of the best attacker
    void showRanks();
    void choose(int tab);

    // The buttons of a row.
    void describe(const T_ConsortiaBoss& boss);
    void open(const T_ConsortiaBoss& boss);   // asks whether to wake the boss now
    void plan(const T_ConsortiaBoss& boss);   // opens the choice of the time at which he comes
    void enter(const T_ConsortiaBoss& boss);  // begins a fight, or asks for heroes or payment first

    TabStrip m_tabs;               // the tabs for single bosses and for pairs
    D_ListBox* m_ladders[2] = {};  // the bosses of each tab
    std::vector<Row> m_rows;       // the rows of both lists
    D_ListBox* m_ranks = nullptr;  // the ranking; the player's own row is the first
    std::vector<size_t> m_places;  // rank of each row in `m_ranks`, from 0
    InnerPop m_description;
    PagedText m_text;
};
