#include "Classes/Platform/NodeViewer.h"

#include "Classes/Logic/scene/node/NodeManager.h"
#include "engine/base/FormatText.h"
#include "engine/scene/Director.h"
#include "engine/scene/Layer.h"
#include "engine/text/Label.h"

using namespace engine;

namespace {

constexpr int columns = 6, rows = 4;
constexpr float swipe = 40;

class Sheet : public Layer {
public:
    Sheet() : m_nodes(NodeManager::GetInstance()->allNodes()) {
        setTouchEnabled(true);
        show();
    }

    bool touchBegan(Touch*) override { return true; }
    void touchEnded(Touch* touch) override {
        Point way = touch->getLocation() - touch->getStartLocation();
        if (std::abs(way.x) > std::max(swipe, std::abs(way.y))) turn(way.x < 0 ? 1 : -1);
        if (std::abs(way.y) > std::max(swipe, std::abs(way.x))) m_status += way.y > 0 ? 1 : -1;
        show();
    }

private:
    void turn(int by) {
        int pages = std::max(1, (int(m_nodes.size()) + columns * rows - 1) / (columns * rows));
        m_page = (m_page + by + pages) % pages;
        m_status = 0;
    }

    void show() {
        removeChildren();
        Size window = Director::winSize(), cell{window.width / columns, window.height / rows};
        for (int i = 0; i < columns * rows; ++i) {
            size_t index = size_t(m_page * columns * rows + i);
            if (index >= m_nodes.size()) break;
            float left = float(i % columns) * cell.width,
                  top = window.height - float(i / columns) * cell.height;
            place(m_nodes[index].first, m_nodes[index].second, {left + cell.width / 2, top - cell.height / 2},
                  cell);
        }
    }

    void place(int id, int level, Point middle, Size cell) {
        INode* node = NodeManager::GetInstance()->GetNode(id, level);
        std::string name = formatText("%d · %d", id, level);
        if (node) {
            int status = statusOf(node);
            name += formatText("  status %d", status);
            addChild(node);
            node->PlayWithoutMap();
            node->Play(status);
            Size size = node->getContentSize() * node->getScale();
            float fit = std::min({1.f, cell.width * 0.9f / std::max(size.width, 1.f),
                                  cell.height * 0.75f / std::max(size.height, 1.f)});
            node->setScale(node->getScale() * fit);
            node->setPosition(middle + Point{0, 8});
        }
        auto* label = Label::create(name, "Arial", 14);
        label->setPosition(middle.x, middle.y - cell.height / 2 + 12);
        addChild(label);
    }

    // The statuses that a node has, one after the other.
    int statusOf(INode* node) const {
        const NodeInfo* info = node->GetNodeInfo();
        std::vector<int> ids;
        for (const auto& [id, status] : info->statuses) ids.push_back(id);
        for (const auto& [id, entry] : info->entries)
            if (!info->statuses.contains(id)) ids.push_back(id);
        int count = int(ids.size());
        return count ? ids[size_t((m_status % count + count) % count)] : 0;
    }

    std::vector<std::pair<int, int>> m_nodes;
    int m_page = 0, m_status = 0;
};

class NodeViewer : public Application {
public:
    void launched() override {
        Node* scene = Node::create();
        scene->addChild(autoreleased(new Sheet));
        Director::runScene(scene);
    }
    void background() override {}
    void foreground() override {}
};

}  // namespace

std::unique_ptr<Application> makeNodeViewer() { return std::make_unique<NodeViewer>(); }
