// The first minutes: a story in five pictures, a battle with heroes who help out, and the way home.
#pragma once

#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Guide/IGuideFrame.h"

class D_Image;
class D_Label;

class GuideFrameCartoon : public IGuideFrame {
public:
    GuideFrameCartoon();
    static GuideFrameCartoon* Instance() { return single<GuideFrameCartoon>(); }
    // Who has seen enough of it has seen it.
    void Pause() override;

protected:
    GuideBegin begins() override;
    void tidyUp() override;
    void _initUI() override;
    void start() override;
    void _doStep() override;

private:
    void fitPicture();
    void showPage();
    void showMap();
    void stopMap();

    D_Image *m_curtain = nullptr, *m_picture = nullptr;
    D_Canvas* m_map = nullptr;  // what moves on the first page
    D_Label* m_text = nullptr;
    Effects m_effects;
};

class GuideFrameFirstBattle : public IGuideFrame {
public:
    GuideFrameFirstBattle();
    static GuideFrameFirstBattle* Instance() { return single<GuideFrameFirstBattle>(); }

protected:
    GuideBegin begins() override;

private:
    void setOut();
};

class GuideFrameFirstBattleEnd : public IGuideFrame {
public:
    GuideFrameFirstBattleEnd();
    static GuideFrameFirstBattleEnd* Instance() { return single<GuideFrameFirstBattleEnd>(); }
    void CheckStep() override;

protected:
    GuideBegin begins() override;
    void _initUI() override;
    void start() override;
};

// Nobody is shown this one: whoever has won a dungeon knows how to fight.
class GuideFrameBattle : public IGuideFrame {
public:
    GuideFrameBattle();
    static GuideFrameBattle* Instance() { return single<GuideFrameBattle>(); }

protected:
    GuideBegin begins() override;
};
