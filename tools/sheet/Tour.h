// Opens screens one after the other, takes their pictures and says what is wrong with them.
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
    // Pictures go into the folder, and are compared with those in `like`. Only: parts of names, with commas.
    Tour(const std::string& folder, std::string only, std::string like);

    // Every so many of them only, from the given one on.
    void visitPart(int part, int parts) { m_part = part % parts, m_parts = parts; }
    // Opens everything, so that it has been there when the language changes.
    void rehearse();
    // The number of faults.
    int visit();
    // The same way round, only to see how large things are for thumbs.
    void measure();
    // Every step of every guide, by touches where the hand points. So many have something to say in this town.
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
