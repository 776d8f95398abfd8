# Compiles for the 64-bit ARM processors of phones on any other machine: with Debian's cross compiler, and the libraries
# that tools/arm unpacks. tools/android uses the vendor's own toolchain.
set(CMAKE_SYSTEM_NAME Linux)
set(CMAKE_SYSTEM_PROCESSOR aarch64)
set(CMAKE_LIBRARY_ARCHITECTURE aarch64-linux-gnu)
set(CMAKE_CXX_COMPILER aarch64-linux-gnu-g++)

cmake_path(SET root NORMALIZE ${CMAKE_CURRENT_LIST_DIR}/../build/arm-root)
set(CMAKE_SYSROOT ${root})
set(CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
foreach(kind LIBRARY INCLUDE PACKAGE)
    set(CMAKE_FIND_ROOT_PATH_MODE_${kind} ONLY)
endforeach()
set(ENV{PKG_CONFIG_SYSROOT_DIR} ${root})
set(ENV{PKG_CONFIG_LIBDIR} ${root}/usr/lib/aarch64-linux-gnu/pkgconfig:${root}/usr/share/pkgconfig)

# Of Java only the headers are used, and those are the same everywhere.
set(java /usr/lib/jvm/default-java)
set(JAVA_INCLUDE_PATH ${java}/include CACHE PATH "")
set(JAVA_INCLUDE_PATH2 ${java}/include/linux CACHE PATH "")
set(JAVA_JVM_LIBRARY ${java}/lib/server/libjvm.so CACHE FILEPATH "")
