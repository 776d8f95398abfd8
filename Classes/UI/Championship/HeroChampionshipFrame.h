// The championship's main window: this season's map, the stars of the player and of the best, and the buttons
// for his line-up and for a match.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_ListBox;
struct MSG_RESP_CHAMPIONSHIP_RANKINFO;

// Shows the stars and the name of a player's segment, in the controls StarImg, PowerLabel and SegmentLabel.
// `segment`: a `ChampionshipSegment::points`.
void showChampionshipSegment(D_Canvas* canvas, int32_t segment);

class HeroChampionshipFrame : public FormBase, public Refreshable {
public:
    HeroChampionshipFrame() : FormBase("HeroChampionship.xml") {}
    static HeroChampionshipFrame* Instance() { return single<HeroChampionshipFrame>(); }

    void Update(float seconds);  // once a second: shows the time that is left, whatever `seconds` is
    void Refresh() override { RespHeroChampionshipInfo(); }
    void RespHeroChampionshipInfo();    // shows the season
    void RespHeroChampionshipBuyNum();  // the player has bought an attempt
    void RespHeroChampionshipReward();  // the waiting reward was paid
    // Shows the best players, or opens the whole ranking if the player has requested it.
    void RespChampionshipUserRank(const MSG_RESP_CHAMPIONSHIP_RANKINFO& message);

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void showMap();
    void showTime();
    void showAttack();  // updates the button that begins a match
    void showReward(int32_t waiting);
    void showBest(const MSG_RESP_CHAMPIONSHIP_RANKINFO& page);
    // Places a reward's icon behind its title at a distance of `gap`, and the amount behind the icon.
    void placeAmount(const std::string& title, const std::string& icon, const std::string& amount, float gap);
    void editLineup();
    void attack();

    bool m_wantsRanking = false;  // the player has asked for the whole ranking
};
