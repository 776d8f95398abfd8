// Explains the daily reward of a rank, a feature that is listed with it, or its pack, which can be bought
// here.
#pragma once

#include "Classes/UI/Base/BaseFrame.h"

struct T_NobilityInfo;

class NobilityInfoPopFrame : public BaseFrame {
public:
    NobilityInfoPopFrame();
    static NobilityInfoPopFrame* Instance() { return single<NobilityInfoPopFrame>(); }

    void ShowDailyRewrd(int rank) { show(DailyReward, rank); }
    void ShowFeatureIntro(int rank, int feature) { show(Feature, rank, feature); }
    void ShowGift(int rank) { show(Gift, rank); }

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    enum Page { DailyReward, Feature, Gift };
    using BaseFrame::show;
    void show(Page page, int rank, int feature = 0);
    void showDaily(const T_NobilityInfo& rank);
    void showFeature(const T_NobilityInfo& rank);
    void showGift(const T_NobilityInfo& rank);
    void buy();

    Page m_page = DailyReward;
    int m_rank = 0, m_feature = 0;
};
