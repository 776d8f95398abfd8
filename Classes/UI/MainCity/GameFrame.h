// The main city's head-up display as its neighbours call it. The screen itself isn't built yet.
#pragma once

class GameFrame {
public:
    // Null until the display has been created.
    static GameFrame* Instance();

    void Show();
    void Close();
    bool IsShow() const { return m_shown; }

    void Update(float seconds);
    void UpdatePlayerInfoData(int updateType, bool animated);  // E_UpdatePlayerType
    void SetPlayerName(const char* name);
    void SetLumoxaRound(bool shown);  // news on the partner's platform
    void UpdateVipIcon();
    void UpdateNobilityIcon();
    // Celebrates a new rank, at once or when nothing is in the way.
    void NobilityUpLevel(int level);

    void ReflashTip(int tip, int value);
    void RefreshTipBtn(bool animated);
    void ClearTip(int tag);
    void UnExpandAll();
    void ResetControl();
    void ResetAll();
    void CheckPlayAchievementTask();
    void RefreshHeroManual();

private:
    bool m_shown = false;
};
