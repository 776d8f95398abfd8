// Explains the daily reward of a rank, a feature that is listed with it, or its gift, which can be bought
// here.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

struct T_NobilityInfo;

class NobilityInfoPopFrame : public BaseFrame {
public:
    NobilityInfoPopFrame();
    static NobilityInfoPopFrame* Instance() { return single<NobilityInfoPopFrame>(); }

    // `rank` and `feature` count from 0.
    void ShowDailyRewrd(int rank) { open(DailyReward, rank); }
    void ShowFeatureIntro(int rank, int feature) { open(Feature, rank, feature); }
    void ShowGift(int rank) { open(Gift, rank); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    enum Page { DailyReward, Feature, Gift };
    void open(Page page, int rank, int feature = 0);
    void showDaily(const T_NobilityInfo& rank);
    void showFeature(const T_NobilityInfo& rank);
    void showGift(const T_NobilityInfo& rank);
    bool hasRank() const;  // whether the player has reached the shown rank
    void buy();

    Page m_page = DailyReward;
    int m_rank = 0, m_feature = 0;
};
