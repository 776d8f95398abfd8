// For tests of display nodes: describes nodes, adds them to a scene, and counts what they report.
#pragma once

#include <cmath>
#include <filesystem>
#include <string>

#include "Classes/Logic/scene/node/NodeAnimator.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/base/FormatText.h"
#include "engine/files/Files.h"
#include "engine/render/Image.h"
#include "engine/scene/Host.h"
#include "tests/Logic/OwnNodes.h"
#include "tests/support/DataTest.h"
#include "tests/support/OwnScene.h"

struct NodeKinds : DataTest {
    // A status with a single picture. Missiles fly 100 units a second.
    static constexpr const char* OnePicture =
        "<f Id='0' FrameCount='1' Delay='100' FileName='f%d.png' Speed='100'/>";
    // Particles that are visible for a second. A new one appears every 0.1 s.
    static constexpr const char* Sparks =
        "<p Life='1' IntervalTime='0.1' OneTimeNodeNum='1' Scale='1' StartAlpha='255' EndAlpha='0' "
        "FrameInterval='-1' FileName='p.png'/>";

    NodeKinds() {
        const auto file = std::filesystem::temp_directory_path() / "node-kinds.png";
        engine::Image::create(10, 20, 4)->savePng(file.string());
        picture = *engine::readFile(file.string());
        std::filesystem::remove(file);
        ship("p.png.pvr.ccz", picture);
        ship("f0.png.pvr.ccz", picture);
        engine::hostFrame(0.f);
    }
    ~NodeKinds() override {
        scene->removeChildren();
        engine::emptyPool();
        QZ_SAME_NAME::ActionManager::GetInstance()->ReloadConfig();
    }

    // Writes a node's description, and removes all nodes from the scene. `type` is a `NodeType`, `entries` the
    // content of its list.
    void describe(int id, int type, const std::string& entries) {
        list += engine::formatText("<n Id='%d'><l Id='1' Type='%d' FileName='%d.xml'/></n>", id, type, id);
        ship(engine::formatText("xml/node/%d.xml", id), "<N><s>" + entries + "</s></N>");
        ship("xml/node/NodeList.xml", "<N NodeScaleBase='1'>" + list + "</N>");
        scene->removeChildren();
        engine::emptyPool();
        OwnNodes::forget();
    }
    // Adds a node to the scene, and counts how often it arrives and how often its animation ends.
    template <class T = INode>
    engine::Ptr<T> add(int id) {
        auto* node = dynamic_cast<T*>(NodeManager::GetInstance()->GetNode(id));
        if (!node) return nullptr;
        scene->addChild(node);
        node->SetMoveEndEvent(engine::bind(&listener, &Listener::arrived));
        node->SetPlayStopEvent(engine::bind(&listener, &Listener::ended));
        return node;
    }
    int arrivals() const { return listener.arrivals; }
    int ends() const { return listener.ends; }

    static void frames(int count, float dt) {
        while (count--) engine::hostFrame(dt);
    }
    // Lets time pass in frames of 0.1 s.
    static void pass(float seconds) { frames(int(std::lround(seconds * 10)), 0.1f); }

    struct Listener : engine::Ref {
        int arrivals = 0, ends = 0;
        bool arrived(INode*) {
            ++arrivals;
            return true;
        }
        bool ended(INode*) {
            ++ends;
            return true;
        }
    } listener;
    OwnNodes nodes;
    std::string list;     // the nodes described so far, as NodeList.xml lists them
    std::string picture;  // a file of 10 × 20 pixels
    OwnScene scene;
};
