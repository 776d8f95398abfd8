// Turns assets/ into what ships: SVG drawings become PNG pictures, everything else is copied as it is. Only
// what changed is done again.
//     assets SOURCE TARGET
#include <librsvg/rsvg.h>

#include <filesystem>
#include <iostream>
#include <set>
#include <string>
#include <vector>

namespace fs = std::filesystem;

namespace {

// Empty when the picture has been written.
std::string draw(const fs::path& drawing, const fs::path& picture) {
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_file(drawing.c_str(), &error);
    if (!handle) {
        std::string reason = error->message;
        g_error_free(error);
        return reason;
    }
    double width = 0, height = 0;
    std::string problem;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(handle, &width, &height)) {
        problem = "has no size in pixels";
    } else {
        cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_ARGB32, int(width), int(height));
        cairo_t* cairo = cairo_create(surface);
        RsvgRectangle all{0, 0, width, height};
        if (!rsvg_handle_render_document(handle, cairo, &all, &error)) {
            problem = error->message;
            g_error_free(error);
        } else if (cairo_surface_write_to_png(surface, picture.c_str()) != CAIRO_STATUS_SUCCESS) {
            problem = "can't write " + picture.string();
        }
        cairo_destroy(cairo);
        cairo_surface_destroy(surface);
    }
    g_object_unref(handle);
    return problem;
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 3) {
        std::cerr << "usage: assets SOURCE TARGET\n";
        return 2;
    }
    fs::path source = argv[1], target = argv[2];
    std::set<fs::path> made;
    int failed = 0;
    for (const auto& entry : fs::recursive_directory_iterator(source)) {
        if (!entry.is_regular_file()) continue;
        fs::path from = entry.path(), to = target / from.lexically_relative(source);
        bool drawing = from.extension() == ".svg";
        if (drawing) to.replace_extension(".png");
        made.insert(to);
        if (fs::exists(to) && fs::last_write_time(to) >= entry.last_write_time()) continue;
        fs::create_directories(to.parent_path());
        if (!drawing) {
            fs::copy_file(from, to, fs::copy_options::overwrite_existing);
            continue;
        }
        std::string problem = draw(from, to);
        if (problem.empty()) continue;
        std::cerr << from.string() << ": " << problem << "\n";
        ++failed;
    }
    // What has no source any more shall not be found by accident. The fonts are another tool's.
    std::vector<fs::path> old;
    if (fs::exists(target))
        for (const auto& entry : fs::recursive_directory_iterator(target))
            if (entry.is_regular_file() && !made.contains(entry.path()) &&
                entry.path().parent_path() != target / "font")
                old.push_back(entry.path());
    for (const fs::path& path : old) fs::remove(path);
    return failed ? 1 : 0;
}
