// The report of a battle: stars or the damage done, what was won, and what both sides have lost. It also
// shows the mail about a raid on the player's own town.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "Classes/Net/NetCenter/BattleMessages.h"
#include "Classes/Net/NetCenter/MailRecords.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/HeroGains.h"

class D_Image;
class D_Label;
class D_ListBox;
struct T_DungenInfo;

class BattleReportFrame : public BaseFrame {
public:
    BattleReportFrame() : BaseFrame("BattleReport.xml") {}
    static BattleReportFrame* Instance() { return single<BattleReportFrame>(); }

    void Show(const MSG_RESP_FINISHBATTLE& result);
    // Shows a raid on the player's own town, from a mail. Leaving it opens the mailbox again.
    void Show(const MSG_RESP_READEMAIL& report);
    void Close(bool animated = false) override;
    // Sets the experience that heroes have gained in the battle, by hero id.
    void setHeroAddExpMap(const std::map<uint16_t, int32_t>& gains);
    // Shows a dungeon that was won without a fight. `learned`: heroes have gained experience. `heroClips`:
    // number of keepsakes. `again` wins the dungeon once more in this way, at the price on the button.
    void ShowDungeonCleanInfo(const T_DungenInfo& dungeon, bool learned, int heroClips,
                              std::function<void()> again);

    // Closes the report, and shows the town again with its buttons and music. Only for reports that were opened
    // in the town: that of a sweep, or one from the mail box.
    void backToTown();
    // Plays the music of the home hill, which depends on its skin.
    static void _playBackground();

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    using BaseFrame::Show;  // private, since it would open an empty report
    void _btnClick(D_Control* control);
    void sweepAgain();
    void leave();
    void backToMail();
    // Shows the ribbon and the stars. `after`: seconds until the report appears.
    void showResult(bool won, int stars, float after = 0);
    // `stars`: those of a victory that the player can share.
    void showExits(int stars = 0, bool offersAdvice = false);
    bool hasOwnTitle() const;
    // `leaguePays`: the player has won ribbons or points in the league.
    void showTitle(int stars, int percent, bool leaguePays);
    void showPractice(bool practises, int stars);

    // --- What was won. Each resource has a cell, such as `Cells + "CanvasMoney"`.
    static inline const std::string Cells = "CanvasCenter.CanvasRes.";
    void resetCells(bool swept);
    void showGains(const MSG_RESP_FINISHBATTLE& result);
    void showAmount(const std::string& cell, const std::string& text);
    void showExperience(int experience, int petsPercent);  // `petsPercent`: what pets add
    void showHeroClips(int count, int ofPets);
    // `form`: the text of the note, with a %d for `bonus`.
    void showBonus(const std::string& cell, const char* form, int bonus);
    // `percent`: the damage, on which experience and ribbons depend.
    void showShare(const MSG_RESP_FINISHBATTLE& result, int percent);
    void showNote(const std::string& cell, const char* label, const std::string& note);
    // Lists the fallen units, and shows what the guild's buffs and pets have added to money and crystal.
    void _setBattleInfo(const std::string& units, int money, int crystal);

    // --- BattleReportBox.cpp
    // The buttons to leave. Not all of them are visible at the same time.
    static inline const std::vector<const char*> exits = {"CleanCanvs", "StrongCanvs", "VelmoraCanvs",
                                                          "ExitBtn"};
    std::vector<D_Control*> hideEmptyCells();
    void arrangeResources();
    void placeAdditions(float scale);
    // Makes the box less high by `spare`, and moves it up by `lift`.
    void fitBox(float spare = 0, float lift = 0);
    void fitLines(float height);

    D_ListBox *m_left = nullptr, *m_right = nullptr;  // the fallen units: the player's own, and the others
    bool m_isMail = false;
    int m_stars = 0;  // stars that the player can share
    HeroGains m_gains;
    Effects m_effects;
    std::function<void()> m_sweepAgain;  // only set after a sweep
};
