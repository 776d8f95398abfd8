// Opens screens one after the other, saves their pictures, and prints their faults.
#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/text/Label.h"
#include "tools/sheet/Sheet.h"
#include "tools/sheet/SizeComparison.h"
#include "tools/sheet/Thumbs.h"

class BaseFrame;
class D_Control;
class IGuideFrame;

class Tour {
public:
    // Pictures are saved in `folder`, and compared with those in `like`. `only` has parts of names, separated
    // by commas.
    Tour(const std::string& folder, std::string only, std::string like);

    // Lets `visit` open only every `parts`-th screen, beginning with number `part`.
    void visitPart(int part, int parts) { m_part = part % parts, m_parts = parts; }
    // Opens all screens once, so that they exist when the language changes.
    void rehearse();
    // Opens all screens. Returns the number of faults.
    int visit();
    // Opens all screens, but only measures how large their controls are for thumbs.
    void measure();
    // Goes through each step of each guide, by taps where its hand points. `guides` is how many of them have
    // to appear in this town.
    int follow(int guides);

private:
    void visit(BaseFrame* screen);
    void showTabs(BaseFrame* screen);
    void showPages(BaseFrame* screen);
    void signIn();
    void look(BaseFrame* screen);
    void say(const std::string& fault);
    std::string screenName() const { return m_name.substr(0, m_name.find(' ')); }

    using SeenSteps = std::map<IGuideFrame*, std::set<int>>;
    void listen(IGuideFrame& guide, SeenSteps& seen);
    void countSteps(const SeenSteps& seen);

    std::string m_folder, m_only, m_name;
    Sheet m_sheet;
    SizeComparison m_likeness;
    engine::Label* m_caption;
    int m_faults = 0;
    int m_part = 0, m_parts = 1, m_number = 0;
    bool m_rehearses = false;
    Thumbs* m_thumbs = nullptr;
};
