#pragma once

#include <cstddef>

#include <dlfcn.h>
#include <link.h>

// A driver that leaves before the program ends takes the pointers to its memory along, which the leak check minds.
inline void KeepDriversLoaded() {
    const auto keep = [](dl_phdr_info* library, std::size_t, void*) {
        if (*library->dlpi_name) dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
        return 0;
    };
    dl_iterate_phdr(keep, nullptr);
}
