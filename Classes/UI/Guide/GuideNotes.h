// Messages beside the guides: captions over a screen, a new spell, and the main tasks of the partner's
// edition.
#pragma once

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Guide/IGuideFrame.h"

// The screens that have captions.
enum E_GuideFrameStaticHelp { HelpNobility, HelpFateUpgrade, HelpPet, HelpRacing, HelpRewardTask };

// Captions that explain a screen, opened by its help button. They close at a touch or after three seconds.
class GuideFrameStaticHelp : public IGuideFrame {
public:
    GuideFrameStaticHelp() : IGuideFrame(Guide::None, {}, "GuideStaticHelp.xml") {}
    static GuideFrameStaticHelp* Instance() { return single<GuideFrameStaticHelp>(); }

    void Show(E_GuideFrameStaticHelp page);
    void ShowFor(const ScreenTarget& target) override;  // `target.tab` is an `E_GuideFrameStaticHelp`
    bool IsFinish() override { return true; }           // guides needn't wait for captions

protected:
    void _initUI() override;
    void _setText() override;
    void start() override;
    void tidyUp() override;

private:
    using IGuideFrame::Show;  // hidden, since captions need a page
    void finish() { Close(); }

    E_GuideFrameStaticHelp m_page = HelpNobility;
    D_Canvas* m_clock = nullptr;  // the canvas whose action closes the captions after three seconds
};

// Shows a spell that the Spell Kitchen can make from now on.
class GuideFrameMagicUnLock : public FormBase {
public:
    GuideFrameMagicUnLock() : FormBase("GuideMagicUnLock.xml") {}
    static GuideFrameMagicUnLock* Instance() { return single<GuideFrameMagicUnLock>(); }

    void Show(int spell);                               // does nothing for an unknown spell
    void ShowFor(const ScreenTarget& target) override;  // `target.id` is the spell

protected:
    void _initUI() override;
    void _setText() override;

private:
    using FormBase::Show;  // hidden, since the window needs a spell
    void onClick(D_Control*) { Close(true); }
};

// The message that there are no more main tasks.
class GuideFrameMainTaskCompleted : public IGuideFrame {
public:
    GuideFrameMainTaskCompleted();
    static GuideFrameMainTaskCompleted* Instance() { return single<GuideFrameMainTaskCompleted>(); }
};

// The guide to the list of main tasks, which only the partner's edition offers.
class GuideFrameMainTask : public IGuideFrame {
public:
    GuideFrameMainTask();
    static GuideFrameMainTask* Instance() { return single<GuideFrameMainTask>(); }

protected:
    GuideBegin begins() override;
};
